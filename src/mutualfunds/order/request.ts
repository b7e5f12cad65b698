import { clsConstants as c } from '@/core/constants'
import { fromPaise } from '@/market/figures/money'
import type { Numeric } from '@/market/figures/numbers'
import type { MFOrderRequest, MFSchemeRow } from '@/services'
import type { FundOrderType } from '../public/scheme-order'
import { unitsText } from './counts'

interface FundPlanDraft {
  frequency: string
  /** One of the scheme's start dates, as received. */
  startDate: string
  instalments: number
  firstToday: boolean
  /** Of a SIP that draws on a mandate. */
  mandate?: { mandate_id: Numeric; mandate_type: string }
}

/** A fund order as it is confirmed. The request is made from nothing else, so what is shown is what is sent. */
export interface FundOrderDraft {
  orderType: FundOrderType
  scheme: Pick<MFSchemeRow, 'amc_code' | 'scheme_code' | 'scheme_type' | 'option_code'>
  /** One of `C_S_MF_TRANSMODE_…_VALUE`. */
  mode: string
  /** Of a physical order. */
  folio: string
  /** In paise: for purchases, SIPs and transfers. */
  amount: number
  /** In ten-thousandths: for redemptions, withdrawals and switches. With `allUnits`, what is held, if that is known. */
  units: number | undefined
  allUnits: boolean
  euin: string
  /** The number of the order that is changed. */
  changes?: Numeric
  /** The code of the scheme that a switch or a transfer goes to. */
  toScheme?: string
  plan?: FundPlanDraft
}

const noPlan: FundPlanDraft = { frequency: '', startDate: '', instalments: 0, firstToday: false }

/** The body of an order. It is made afresh each time, so that nothing of an earlier attempt is left in it. */
export function fundOrderRequest(draft: FundOrderDraft): MFOrderRequest {
  const { orderType, scheme, mode, folio, allUnits, euin, changes, toScheme = '', plan = noPlan } = draft
  const Amount = fromPaise(draft.amount)
  const Unit = allUnits || draft.units === undefined ? '' : unitsText(draft.units)
  const AllUnitRedeemFlag = allUnits ? c.C_S_YES : c.C_S_NO
  const TransactionType =
    changes === undefined ? c.C_S_OE_TRANSACTIONTYPE_NEW_TEXT : c.C_S_OE_TRANSACTION_TYPE_MOD_TEXT
  const common = {
    ExchangeCode: 3,
    AMCCode: scheme.amc_code,
    SchemeCode: scheme.scheme_code,
    SchemeType: scheme.scheme_type,
    OptionCode: scheme.option_code,
    TransactionMode: mode,
    FolioNumber: mode === c.C_S_MF_TRANSMODE_PHYSICAL_VALUE ? folio : '',
    EUINDecl: euin ? c.C_S_YES : c.C_S_NO,
    EUINNo: euin,
    Remarks: '',
    BSEUCCMode: 1,
  } as const
  const repeated = {
    Frequency: plan.frequency,
    FirstOrderToday: plan.firstToday ? c.C_S_YES : c.C_S_NO,
  } as const
  const count = String(plan.instalments)

  switch (orderType) {
    case 'lumpsum':
      return {
        OrderType: c.C_S_MF_TRANSACTION_TYPE_PURCHASE,
        TransactionType,
        ...common,
        Amount,
        Unit: '',
        AllUnitRedeemFlag: '',
        GatewayOrderNumber: changes ?? '',
      }
    case 'redeem':
      return {
        OrderType: c.C_S_MF_TRANSACTION_TYPE_REDEEM,
        TransactionType,
        ...common,
        Amount: '',
        Unit,
        AllUnitRedeemFlag,
        GatewayOrderNumber: changes ?? '',
      }
    case 'sip':
      return {
        TransactionType,
        ...(changes !== undefined && { GatewayOrderNumber: changes }),
        ...common,
        ...repeated,
        MandateType: plan.mandate?.mandate_type ?? '',
        MandateID: String(plan.mandate?.mandate_id ?? ''),
        SIPStartDate: plan.startDate,
        NOOfInstallment: count,
        Amount,
      }
    case 'swp':
      return {
        ...common,
        ...repeated,
        SWPStartDate: plan.startDate,
        NOOfInstallment: count,
        Amount: '',
        Unit,
      }
    case 'stp':
      return {
        ...common,
        ...repeated,
        ToSchemeCode: toScheme,
        STPStartDate: plan.startDate,
        NoOfTransfers: count,
        Amount,
      }
    case 'switch':
      return { ...common, ToSchemeCode: toScheme, Amount: '', Unit, AllUnitRedeemFlag }
  }
}
