import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { DepositoryAccount } from '@/core/records'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { toWhole, type Numeric } from '../figures/numbers'
import { getProductTypeValue } from '../orders/products'
import { themeLetter } from './link-placeholders'

/** A holding that the client releases for sale. */
export interface HoldingToRelease {
  sISINCode: string
  nEDISQty: Numeric
  sSecurityDesc: string
}

/**
 * The page on which the client lets the depository release shares for a sale: those that `account` names, or several
 * holdings at once. "" when the link cannot be made.
 */
export const generateEDISUrl = (
  account: DepositoryAccount,
  exchange: string,
  instrument: string,
  segment: Numeric,
  holdings: HoldingToRelease[] | null | undefined,
  product?: string,
  isAfterMarket?: boolean | number,
  settlementType?: Numeric,
) =>
  safely('clsTradingMethod', 'generateEDISUrl', '', () => {
    const takesSeveral = !isNsdl(account) || settings.nsdlListsAllIsins
    const scrips = scripsOf(account, !isAfterMarket && takesSeveral ? holdings : [])
    const cycle = toWhole(settlementType) === 1 ? 'T1' : 'T2'
    const [dpId, clientId] = findDPAndClientID(account, account.sDepository)
    const query: Query = [
      ['userCode', g.User.userCode],
      ['managerIP', g.User.managerIP],
      ['sessionID', g.User.OCToken],
      ['channel', 'MOB'],
      ['isin', account.ISIN?.trim()],
      ['isinName', account.SecurityDescription?.trim()],
      ['exchangeCd', exchange],
      ['product', '1'],
      ['instrument', instrument === c.C_S_INSTRUMENT_EQUITIES_TEXT ? 'Equity' : instrument],
      ['quantity', account.QuantityToHold || 0],
      ['dpId', dpId],
      ['clientId', clientId],
      ['depository', account.sDepository],
      ['productcode', 'ZOLT'],
      ['MarketSegId', segment],
      ['ScripDetails', asText(scrips.map((scrip) => ({ ...scrip, SettlmtCycle: cycle })))],
      ['userId', g.User.userId],
      ['groupId', g.User.groupId],
      ['theme', themeLetter()],
    ]
    if (product) query.push(['producttype', getProductTypeValue(product)])
    query.push(['amo', isAfterMarket ? 'Y' : 'N'])
    if (isNsdl(account) && settings.nsdlMultiIsin) {
      // The gateway is asked for the outcome under this id.
      g.User.EDISReqId = getOrderIdentifier()
      query.push(['ReqId', g.User.EDISReqId])
    }
    return `${account.URL}?enct=${CommonMethods.EncodeToBase64(joined(query))}`
  })

/** The page on which the client takes a release back; "" when the broker has none. */
export const generateEDISRevokeUrl = (
  account: DepositoryAccount,
  holdings: HoldingToRelease[] | null | undefined,
) =>
  safely('clsTradingMethods', 'generateEDISRevokeUrl', '', () => {
    if (!settings.webTradingUrl) return ''
    const [dpId, clientId] = findDPAndClientID(account, account.sDepository)
    const query: Query = [
      ['userCode', g.User.userCode],
      ['depository', account.sDepository],
      ['userId', g.User.userId],
      ['groupId', g.User.groupId],
      ['managerIP', g.User.managerIP],
      ['sessionID', g.User.OCToken],
      ['dpId', dpId],
      ['clientId', clientId],
      ['productcode', 'ZOLT'],
      ['ScripDetails', asText(scripsOf(account, holdings))],
      ['channel', 'MOB'],
      ['theme', themeLetter()],
    ]
    if (isNsdl(account) && settings.nsdlMultiIsin) query.push(['ReqId', getOrderIdentifier()])
    return `${settings.webTradingUrl}${c.C_S_EDIS_REVOKE_PELLOW_PAGE}?${joined(query)}`
  })

type Query = [name: string, value: Numeric | undefined][]
const joined = (query: Query) =>
  query.map(([name, value]) => `${name}=${encodeURIComponent(value ?? '')}`).join('&')

const isNsdl = (account: DepositoryAccount) => account.sDepository === c.C_S_EDIS_ODRREQ_DEPOSITORY_NSDL

function scripsOf(account: DepositoryAccount, holdings: HoldingToRelease[] | null | undefined) {
  if (holdings?.length)
    return holdings.map(({ sISINCode, nEDISQty, sSecurityDesc }) => scrip(sISINCode, nEDISQty, sSecurityDesc))
  const { ISIN, QuantityToHold, SecurityDescription } = account
  if (ISIN == null || SecurityDescription == null) throw new Error('No scrip to release')
  return [scrip(ISIN, QuantityToHold, SecurityDescription)]
}

const scrip = (isin: string, quantity: Numeric | undefined, name: string) => ({
  ISIN: isin.trim(),
  Quantity: quantity,
  ISINName: name.replace('&', 'amp;').trim(),
})

/** The depositories' pages take the first "&" that is left in another form. */
const asText = (scrips: object[]) =>
  JSON.stringify(scrips).replace(c.C_S_URL_PARAMERTER_DELIMITER, c.C_S_INST_DELIMITER)

/** Under which ids a depository knows the client: [participant, client]. */
export const findDPAndClientID = (
  { sDPId, nBeneficiaryAccountNumber }: DepositoryAccount,
  depository: string,
) =>
  safely('clsTradingMethod', 'findDPAndClientID', [0, 0] as ClientIds, (): ClientIds =>
    depository === c.C_S_EDIS_ODRREQ_DEPOSITORY_CDSL
      ? [sDPId.slice(-6).padStart(6, '0'), `${sDPId}${nBeneficiaryAccountNumber}`.replace(/[^\w\s]/g, '')]
      : [sDPId, nBeneficiaryAccountNumber],
  )
type ClientIds = [dpId: Numeric, clientId: Numeric]

/** A new id for a request to an outside page, of letters and digits. */
export const getOrderIdentifier = () =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(36)).join('')
