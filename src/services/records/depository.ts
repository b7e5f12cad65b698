import type { Numeric } from '@/market/numbers'

/** What the depository must authorise before a sale. */
export type EDISSummary<Detail = EDISScrip> = {
  /** True: authorisation may be asked for. */
  ResponseStatus: boolean
  /** Without `ResponseStatus`: the code of the text that says why not, or null when none is needed. */
  ErrorCode: string | null
  DPDetail: Detail
  DPQtyTable: DPQtyRow[]
  EDISCDSLValidation: EDISLimits[]
}

export type EDISScrip = {
  ISIN: string
  /** -1: the quantity asked for. */
  QuantityToHold: number
  SecurityDescription: string
  nSettlementType: Numeric
}

export type DPQtyRow = {
  sISINCode: string
  sSecurityDesc: string
  nSettlementType: Numeric
  /** Can still be authorised. */
  eDISRequestQty: number
  /** Is covered already. */
  eDISCheckQty: number
  eDISDPQty: number
  ApprovedQuantity: number
  TotalFreeQty: number
  TodayFreeQty: number
  ClosePrice: number
  /** 0: can't be taken back. */
  RevokeAllow: 0 | 1
}

export type EDISLimits = {
  /** Requests made, and allowed. */
  UserTranCount: number
  MaxTranCount: number
  PerDayTransactionvalue: number
  ValueUtilized: number
  /** Value allowed in one request. */
  Singletrans: number
  /** 1: the depository's quantity is a limit too. */
  DPCheck: 0 | 1
}

export type EDISRevokeSummary = {
  edis_summary: EDISRevokeRow[]
  DPDetail?: EDISScrip | null
  DPQtyTable?: DPQtyRow[]
}

export type EDISRevokeRow = Pick<
  DPQtyRow,
  | 'sISINCode'
  | 'sSecurityDesc'
  | 'nSettlementType'
  | 'ApprovedQuantity'
  | 'RevokeAllow'
  | 'TotalFreeQty'
  | 'TodayFreeQty'
  | 'eDISDPQty'
>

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

/** What the depository answered, for the broker. */
export type EDISResponseRecord = {
  sUserCode: string
  /** The leading blank belongs to it. */
  sRequestType: 'Order Modify' | ' Order Entry'
  eDISReqId: string
  sISINCode: string
  sDepository: string
  sDPId: string
  sMktsegId: Numeric
  sToken: Numeric
  nTotalAvailableQty: number
  nApprovedFreeQty: number
  nOrderQty: number
  nClientOrderNo: Numeric
  sProductCode: 'ZOLT'
  /** Delivery, margin funding, anything else. */
  sProductType: 'D' | 'MF' | ''
}
