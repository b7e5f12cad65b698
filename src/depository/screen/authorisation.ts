import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail, DepositoryAccount } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { findDPAndClientID } from '@/market/links/depository-links'
import { getProductTypeValue } from '@/market/orders/products'
import { replyText, type ApiResponse, type EDISSummary } from '@/services'
import type { EDISAuthorisation } from '@/services/records'

/** An order, or a conversion, that may take shares out of the demat account. */
export interface Sale {
  side: string
  /** The product's text, not its code. */
  productType: string
  scrip: clsScripDetail
  quantity: number
}

/** An authorisation with the depository's word for its outcome. It is reported with its own order only. */
export type EDISRequestRecord = EDISAuthorisation & { status: string }

export type DepositoryCheck = { goOn: true; record?: EDISRequestRecord } | { goOn: false }

export const goOn: DepositoryCheck = { goOn: true }
export const stop: DepositoryCheck = { goOn: false }

/** How long the depository's last page stays in view, in milliseconds. */
export const timeToRead = 1500

export const isCdsl = ({ sDepository }: DepositoryAccount) =>
  sDepository === c.C_S_EDIS_ODRREQ_DEPOSITORY_CDSL
export const isNsdl = ({ sDepository }: DepositoryAccount) =>
  sDepository === c.C_S_EDIS_ODRREQ_DEPOSITORY_NSDL
/** NSDL's page for several shares runs in a browser tab, where the app can't read its result. */
export const isMultiIsinNsdl = (account: DepositoryAccount) => isNsdl(account) && settings.nsdlMultiIsin
export const takesSeveralScrips = (account: DepositoryAccount) => isCdsl(account) || isMultiIsinNsdl(account)

/** The summary requests name a product only for margin funding. */
export const productCode = (productType = '') =>
  productType === c.C_S_PRODUCTTYPE_MTF_TEXT ? String(getProductTypeValue(productType)) : ''

/** The members of a record that say whose shares it is about, and which. */
export const recordFor = (account: DepositoryAccount, { scripDet }: clsScripDetail) => ({
  sISINCode: account.ISIN ?? '',
  sDepository: account.sDepository,
  sDPId: String(findDPAndClientID(account, account.sDepository)[0]),
  sMktsegId: scripDet.MktSegId,
  sToken: scripDet.token,
})

type Summary<Detail> =
  | { state: 'needed'; summary: EDISSummary<Detail> }
  | { state: 'covered' }
  /** The gateway has not said whether it wants an authorisation. */
  | { state: 'unclear' }
  | { state: 'refused'; reason: string }

/** What a summary reply means for the sale. `exchange` goes into the text of a refusal. */
export function readSummary<Detail>(
  reply: ApiResponse<EDISSummary<Detail>>,
  exchange: string,
): Summary<Detail> {
  const { status, data } = reply
  const refused = (reason?: string) =>
    ({ state: 'refused', reason: reason || 'The depository authorisation is not available.' }) as const
  if (status !== 'Success' || !data) return refused(reply.errorString || replyText(reply))
  if (data.ResponseStatus) return { state: 'needed', summary: data }
  // A gateway may leave out a "false". Only a list of shares beside it would say otherwise.
  if (data.ResponseStatus === undefined && data.DPQtyTable.length) return { state: 'unclear' }
  if (!data.ErrorCode) return { state: 'covered' }
  return refused(g.dMsgMaster.getItem(data.ErrorCode)?.replace('{1}', exchange))
}
