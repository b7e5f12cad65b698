import { expect, test } from 'vitest'
import { toPaise } from '@/market/figures/money'
import { toUnitParts } from './counts'
import { fundOrderRequest, type FundOrderDraft } from './request'

const draft: Omit<FundOrderDraft, 'orderType'> = {
  scheme: { amc_code: 'A1', scheme_code: 'S1', scheme_type: 'EQUITY', option_code: 'G' },
  mode: 'D',
  folio: '77',
  amount: toPaise('1000.456'),
  units: toUnitParts('12.5'),
  allUnits: false,
  euin: '',
  toScheme: 'S2',
  plan: {
    frequency: 'M',
    startDate: '2025-07-05',
    instalments: 12,
    firstToday: true,
    mandate: { mandate_id: 9, mandate_type: 'E' },
  },
}
const common = {
  ExchangeCode: 3,
  AMCCode: 'A1',
  SchemeCode: 'S1',
  SchemeType: 'EQUITY',
  OptionCode: 'G',
  TransactionMode: 'D',
  FolioNumber: '',
  EUINDecl: 'N',
  EUINNo: '',
  Remarks: '',
  BSEUCCMode: 1,
}
const repeated = { Frequency: 'M', FirstOrderToday: 'Y' }
const sip = {
  ...common,
  ...repeated,
  MandateType: 'E',
  MandateID: '9',
  SIPStartDate: '2025-07-05',
  NOOfInstallment: '12',
  Amount: '1000.46',
}
const purchase = { ...common, OrderType: 'P', Amount: '1000.46', Unit: '', AllUnitRedeemFlag: '' }
const sale = { ...common, OrderType: 'R', Amount: '', Unit: '12.5000', AllUnitRedeemFlag: 'N' }
const isNew = { TransactionType: 'NEW', GatewayOrderNumber: '' }
const isChange = { TransactionType: 'MOD', GatewayOrderNumber: '501' }

test.each<[FundOrderDraft['orderType'], Partial<FundOrderDraft>, object]>([
  ['lumpsum', {}, { ...purchase, ...isNew }],
  ['lumpsum', { changes: '501' }, { ...purchase, ...isChange }],
  ['lumpsum', { mode: 'P' }, { ...purchase, ...isNew, TransactionMode: 'P', FolioNumber: '77' }],
  ['lumpsum', { euin: 'E1' }, { ...purchase, ...isNew, EUINDecl: 'Y', EUINNo: 'E1' }],
  ['redeem', {}, { ...sale, ...isNew }],
  ['redeem', { allUnits: true, changes: '501' }, { ...sale, ...isChange, Unit: '', AllUnitRedeemFlag: 'Y' }],
  ['sip', {}, { ...sip, TransactionType: 'NEW' }],
  ['sip', { changes: '501' }, { ...sip, ...isChange }],
  [
    'sip',
    { plan: { ...draft.plan!, mandate: undefined } },
    { ...sip, TransactionType: 'NEW', MandateType: '', MandateID: '' },
  ],
  [
    'swp',
    {},
    {
      ...common,
      ...repeated,
      SWPStartDate: '2025-07-05',
      NOOfInstallment: '12',
      Amount: '',
      Unit: '12.5000',
    },
  ],
  [
    'stp',
    {},
    {
      ...common,
      ...repeated,
      ToSchemeCode: 'S2',
      STPStartDate: '2025-07-05',
      NoOfTransfers: '12',
      Amount: '1000.46',
    },
  ],
  ['switch', {}, { ...common, ToSchemeCode: 'S2', Amount: '', Unit: '12.5000', AllUnitRedeemFlag: 'N' }],
  [
    'switch',
    { allUnits: true },
    { ...common, ToSchemeCode: 'S2', Amount: '', Unit: '', AllUnitRedeemFlag: 'Y' },
  ],
])('the body of %s with %o', (orderType, changes, body) => {
  expect(fundOrderRequest({ ...draft, orderType, ...changes })).toStrictEqual(body)
})
