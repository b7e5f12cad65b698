import { amount, record, rows, text, token, type Kind, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { fieldsOf } from './shapes'

export type SecurityInfoRequest = {
  /** The mapped segment id. */
  mktSegmentId: number
  token: Numeric
  siTemplateId: Numeric
}

export type ContractInfoRequest = SecurityInfoRequest & {
  symbol: string
  instName: string
  /** Times the decimal locator; "-1" for a future. */
  strkPrice: Numeric
  optType: string
  /** Seconds since 1980. */
  expDate: number
}

/** In rupees. */
const previousDay = record(fieldsOf(amount, 'PrevOpen', 'PrevHigh', 'PrevLow', 'PrevClose'))
export type PreviousDayRow = Read<typeof previousDay>

/** The exchange's parameters, which differ from market to market. */
const parameters: Kind<Record<string, Numeric>> = (value) => {
  const entries = Object.entries(record({})(value)).map(([name, one]) => [name, token(one)] as const)
  return Object.fromEntries(entries.filter(([, one]) => one !== ''))
}

const information = { secInfo: rows(parameters), pivot: rows(previousDay) }

export const securityInfo = record(information)
export type SecurityInfoResult = Read<typeof securityInfo>

export const contractInfo = record({
  ...information,
  highlowclose: rows(previousDay),
  nAssetToken: token,
  sISINCode: text,
})
export type ContractInfoResult = Read<typeof contractInfo>
