import { count, flag, maybe, record, rows, text, token, type Kind, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'

/** The back office may pad it, and the depository's page answers without the blanks. */
const isin: Kind<string> = (value) => text(value).trim()

export const edisScrip = record({
  ISIN: isin,
  /** -1: the quantity asked for. */
  QuantityToHold: count,
  SecurityDescription: text,
  nSettlementType: token,
})
export type EDISScrip = Read<typeof edisScrip>

export const edisCartScrip = record({ ISIN: isin, nSettlementType: token })
export type EDISCartScrip = Read<typeof edisCartScrip>

const dpQuantity = record({
  sISINCode: isin,
  sSecurityDesc: text,
  nSettlementType: token,
  /** Can still be authorised. */
  eDISRequestQty: count,
  /** Is covered already. */
  eDISCheckQty: count,
  eDISDPQty: count,
  ApprovedQuantity: count,
  TotalFreeQty: count,
  TodayFreeQty: count,
  ClosePrice: count,
  /** Whether it can be taken back. */
  RevokeAllow: flag,
})
export type DPQtyRow = Read<typeof dpQuantity>

export const edisLimits = record({
  /** Requests made, and allowed. */
  UserTranCount: count,
  MaxTranCount: count,
  PerDayTransactionvalue: count,
  ValueUtilized: count,
  /** Value allowed in one request. */
  Singletrans: count,
  /** 1: the depository's quantity is a limit too. */
  DPCheck: count,
})
export type EDISLimits = Read<typeof edisLimits>

/** What the depository must authorise before a sale. */
export const edisSummary = <Detail>(detail: Kind<Detail>) =>
  record({
    /** True: authorisation may be asked for. */
    ResponseStatus: maybe(flag),
    /** With a `ResponseStatus` of false: the code of the text that says why not; "" when none is needed. */
    ErrorCode: text,
    DPDetail: detail,
    DPQtyTable: rows(dpQuantity),
    EDISCDSLValidation: rows(edisLimits),
  })
export type EDISSummary<Detail = EDISScrip | undefined> = Read<ReturnType<typeof edisSummary<Detail>>>

export const edisRevokeSummary = record({
  edis_summary: rows(dpQuantity),
  /** The scrips of a cart. */
  DPDetail: rows(edisCartScrip),
  DPQtyTable: rows(dpQuantity),
})
export type EDISRevokeSummary = Read<typeof edisRevokeSummary>

export type EDISMultiScripRequest = {
  userCode: string
  scripDetails: {
    sellQty: number
    mktSegID: Numeric
    token: Numeric
    depository: string
    summaryMktSegId: Numeric
    productType: string
  }[]
}

/** What the depository has authorised for one sale. */
export type EDISAuthorisation = {
  eDISReqId: string
  sISINCode: string
  sDepository: string
  sDPId: string
  sMktsegId: Numeric
  sToken: Numeric
  nTotalAvailableQty: number
  nApprovedFreeQty: number
}

/** The same, for the broker, with the order that it belongs to. */
export type EDISResponseRecord = EDISAuthorisation & {
  sUserCode: string
  /** The leading blank belongs to it. */
  sRequestType: 'Order Modify' | ' Order Entry'
  nOrderQty: number
  nClientOrderNo: Numeric
  sProductCode: 'ZOLT'
  /** Delivery, margin funding, anything else. */
  sProductType: 'D' | 'MF' | ''
}
