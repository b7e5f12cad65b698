import { clsConstants } from '@/core/constants'
import type { HttpRequest } from '@/platform/http'

// The HTTP method does not always tell whether a gateway call changes something. The exceptions are listed by the
// path segment that names the call.

const postsThatRead = [
  'brokerage-and-charges',
  'fundsReport',
  'getBannedScripStatus',
  'getChartData',
  'getContractInfo',
  'getEDISMultiScripSummaryDetails',
  'getFCMNotification',
  'getHistoricChartData',
  'getOrderMarginInfo',
  'getScripbyISIN',
  'getScripBySymbol',
  'getScripbytokenandMktSegId',
  'getScripForSecondLeg',
  'getScripFromSpreadSymbol',
  'getSecurityInfo',
  'validateUPI',
]
const getsThatWrite = ['updateEDISRefNo']
const logins = [clsConstants.C_S_API_AUTHENTICATION, '/applogin']

const pathOf = (url: string) => url.split('?')[0]!

/** True when the request changes nothing at the gateway. Every other request makes cached replies outdated. */
export function isRead({ method = 'GET', url }: HttpRequest) {
  const segments = pathOf(url).split('/')
  const isOneOf = (calls: string[]) => calls.some((call) => segments.includes(call))
  return method === 'GET' ? !isOneOf(getsThatWrite) : method === 'POST' && isOneOf(postsThatRead)
}

const isLogin = ({ method, url }: HttpRequest) =>
  method === 'POST' && logins.some((login) => pathOf(url).endsWith(login))

/** Only reads and the login. The gateway may have carried out any other request although its reply is unreadable. */
export const mayRepeat = (request: HttpRequest) => isRead(request) || isLogin(request)
