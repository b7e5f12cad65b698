import { ConvertToRe, formatNumber } from '../figures/rupees'
import { dateOrNA, percentOf, type Value } from './info-texts'

type Show = (value: NonNullable<Value>, segment: number) => string

const asText: Show = (value) => String(value).trim()
const asDate: Show = (value) => dateOrNA(value)
const asPercent: Show = (value) => percentOf(value)
const asPrice: Show = (value, segment) => ConvertToRe(value, segment, 0)
const asAmount: Show = (value) => formatNumber(value, 2)

/** What the screens show of a contract, from which field of the gateway's record, and how. */
const details = {
  ContractName: ['sSecurityDesc', asText],
  sInstrumentName: ['sInstrumentName', asText],
  ULAsset: ['sUnderlyingAsset', asText],
  MarketLot: ['nRegularLot', asText],
  LotUnit: ['sQtyUnit', asText],
  PriceTick: ['nPriceTick', asPrice],
  PriceQuote: ['sPriceQuotation', asText],
  ExMultiplier: ['nIntrinsicValue', asText],
  MaxOrderQty: ['nMaxSingleTransactionQty', asText],
  MaxOrderValue: ['nMaxSingleTransactionValue', asAmount],
  SettlementType: ['sSettlementType', asText],

  IPDate: ['nIssueStartDate', asDate],
  Maturity: ['nExpiryDate', asDate],
  ExDate: ['nExDate', asDate],
  ContractStartDate: ['nContractStartDate', asDate],
  ContractEndDate: ['nContractEndDate', asDate],
  TenderStartDate: ['nTenderStartDate', asDate],
  TenderEndDate: ['nTenderEndDate', asDate],
  DelStartDate: ['nDeliveryStartDate', asDate],
  DelEndDate: ['nDeliveryEndDate', asDate],
  NearMonthId: ['nNearMonthId', asText],
  FarMonthId: ['nFarMonthId', asText],

  Margin: ['nMarginMultiplier', asPercent],
  ExMargin: ['nExposureMargin', asPercent],
  InLongMargin: ['nInitialLongMargin', asPercent],
  InShortMargin: ['nInitialShortMargin', asPercent],
  OLongMargin: ['nOtherLongMargin', asPercent],
  OShortMargin: ['nOtherShortMargin', asPercent],
  AddLongMargin: ['nAdditionalLongMargin', asPercent],
  AddShortMargin: ['nAdditionalShortMargin', asPercent],
  AddPreMargin: ['nAdditionalPreExpiryMargin', asPercent],
  SPLGCMargin: ['nSpecialLongCashMargin', asPercent],
  SPSHCMargin: ['nSpecialShortCashMargin', asPercent],
  AppLongMargin: ['nApplicableLongMargin', asPercent],
  AppShortMargin: ['nApplicableShortMargin', asPercent],
} satisfies Record<string, [field: string, show: Show]>

export type ContractInfo = Record<keyof typeof details, string> & { showSettlementType: boolean }

/**
 * A future or an option as the details sheet shows it, "" for what the gateway doesn't tell. The previous day's
 * prices, which come with the reply, are not part of it.
 */
export function getContractInfo(
  contract: Record<string, Value> | null | undefined,
  _previousDay: unknown,
  segment: number,
): ContractInfo {
  const shown = Object.entries(details).map(([name, [field, show]]) => {
    const value = contract?.[field]
    return [name, value == null || value === '' ? '' : show(value, segment)]
  })
  const info = Object.fromEntries(shown) as Record<keyof typeof details, string>
  return { ...info, showSettlementType: info.SettlementType !== '' }
}
