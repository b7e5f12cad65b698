import type { Numeric } from '@/market/figures/numbers'

/** What every fund order says. Amounts are rupees with two decimals, units have four; what doesn't apply is "". */
type FundRequest = {
  /** BSE. */
  ExchangeCode: 3
  AMCCode: string
  SchemeCode: string
  SchemeType: string
  OptionCode: string
  /** "D" demat, "P" physical. */
  TransactionMode: string
  /** Of a physical order; "" opens a new folio. */
  FolioNumber: string
  /** "Y" with an `EUINNo`. */
  EUINDecl: 'Y' | 'N'
  EUINNo: string
  Remarks: ''
  BSEUCCMode: 1
}

type NewOrChanged = {
  TransactionType: 'NEW' | 'MOD'
}

type Repeated = {
  Frequency: string
  FirstOrderToday: 'Y' | 'N'
}

/** A purchase ("P") or a redemption ("R"). */
export type MFLumpsumOrderRequest = FundRequest &
  NewOrChanged & {
    OrderType: 'P' | 'R'
    Amount: string
    Unit: string
    /** "" for a purchase. With "Y" neither units nor an amount are sent. */
    AllUnitRedeemFlag: 'Y' | 'N' | ''
    /** The order that is changed, or "". */
    GatewayOrderNumber: Numeric
  }

export type MFSIPOrderRequest = FundRequest &
  NewOrChanged &
  Repeated & {
    /** The plan that is changed; a new one has no such field. */
    GatewayOrderNumber?: Numeric
    MandateType: string
    MandateID: string
    SIPStartDate: string
    NOOfInstallment: string
    Amount: string
  }

export type MFSWPOrderRequest = FundRequest &
  Repeated & { SWPStartDate: string; NOOfInstallment: string; Amount: ''; Unit: string }

export type MFSTPOrderRequest = FundRequest &
  Repeated & { ToSchemeCode: string; STPStartDate: string; NoOfTransfers: string; Amount: string }

export type MFSwitchOrderRequest = FundRequest & {
  ToSchemeCode: string
  Amount: ''
  Unit: string
  AllUnitRedeemFlag: 'Y' | 'N'
}

export type MFOrderRequest =
  MFLumpsumOrderRequest | MFSIPOrderRequest | MFSWPOrderRequest | MFSTPOrderRequest | MFSwitchOrderRequest
