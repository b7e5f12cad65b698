import { depositoryAccount } from '@/account/depository-account'
import { getHoldingsData } from '@/account/holdings'
import { interopSettings } from '@/account/interoperability'
import { equitySipScrips, equitySipSettings } from '@/account/loaded-once'
import { reloadAlerts } from '@/account/stored-alerts'
import { logError } from '@/core/log'
import type { clsUser } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { RestApiService } from '@/services/authentication'
import type { ApiResponse } from '@/services/gateway'
import { nonTransactionService } from '@/services/reference-data'
import { TransactionService } from '@/services/transaction'

// Background loads after a login. Each is independent, fills its own part of the user record and shows nothing. A
// failed load leaves that part unchanged.

/** Runs one load and logs its failure. A reply that arrives after the session has ended is dropped. */
async function load<Reply>(
  method: string,
  request: () => Promise<Reply>,
  store: (reply: Reply, user: clsUser) => void,
) {
  const { sessionId } = g.User
  try {
    const reply = await request()
    if (g.User.sessionId === sessionId) store(reply, g.User)
  } catch (error) {
    logError('AuthenticationService', method, error)
  }
}

/** `load` for replies with `status` "success" and a `data` member. */
const loadData = <Data>(
  method: string,
  request: () => Promise<ApiResponse<Data>>,
  store: (data: Data, user: clsUser) => void,
) =>
  load(method, request, ({ status, data }, user) => {
    if (status === 'success' && data) store(data, user)
  })

export const getUserProfileData = () =>
  loadData('getUserProfileData', RestApiService.getProfileResponse, (profile, user) => {
    user.userName = profile.user_name || user.userName
    user.email = profile.email
    user.mobile = profile.mobile_no
    user.PAN = profile.pan
    user.address = profile.address
    user.bankdetails = profile.bank_details
    user.profileDPDetails = profile.dp_details
    user.WAProductAllowed = profile.productAllowed || 4
    user.profileMFDetails = profile.mf_details
  })

const getAllCartDetails = () =>
  loadData('getAllCartDetails', TransactionService.getAllOrdercarts, (carts, user) => {
    user.allOrdercartList = carts
  })

/** Loads the user's price alerts, if the broker offers alerts. */
export async function getPriceAlerts() {
  if (!settings.showsPriceAlerts) return
  await reloadAlerts().catch((error: unknown) => logError('AuthenticationService', 'getPriceAlerts', error))
}

/** Resolves with true when there are notices to answer. Otherwise rejects with false. */
export async function getAddendumAndNotices(): Promise<true> {
  let waiting = false
  await loadData(
    'getAddendumAndNotices',
    () => nonTransactionService.getAddendumAndNotices(g.loginType),
    (notices) => {
      waiting = notices.length > 0
      if (waiting) g.addendumAndNotices = notices
    },
  )
  if (!waiting) throw false
  return true
}

/** Starts all loads of a new session, without waiting for them. */
export function startLoads() {
  for (const begin of [
    getHoldingsData,
    getUserProfileData,
    () => g.User.POAStatus || depositoryAccount(),
    getAllCartDetails,
    equitySipSettings,
    equitySipScrips,
    interopSettings,
  ])
    void begin()
}
