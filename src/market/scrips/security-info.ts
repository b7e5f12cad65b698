/*
 * Turns the gateway's raw record of a share into the texts that a details screen shows. Amounts,
 * percentages and dates go through the helpers of `info-texts`, while plain fields are only given
 * a second name. The segment decides which fields stay blank.
 */
import { clsConstants as c } from '@/core/constants'
import { formatNumber } from '../figures/rupees'
import { getExchangeName } from '../segments/exchange-names'
import { dateOrNA, hundredth, isKnown, percentOf, type Value } from './info-texts'

/** `secInfo[0]` of the gateway's reply, as received. */
type SecurityRecord = Record<string, Value>

const trimmed = (value: Value) => String(value ?? '').trim()

/** Adds to the record of a share what the screens show of it. `segment` is the segment id, not the mapped one. */
export function getSecurityInfo(record: SecurityRecord, segment: number) {
  // `getExchangeName` answers "" to a segment given as text, so only a number can be recognised as
  // NSEL here.
  const isNsel = getExchangeName(segment) === c.C_S_NSEL_EXCHANGE_TEXT
  const isSpecialPreOpen = trimmed(record.SPOSTYPE) === '12'
  // The caller's object itself is changed and returned. SPOS is read as a code and overwritten
  // with "Yes" or "No", so pass a record once only.
  return Object.assign(record, {
    SecurityName: record.sSecurityDesc,
    Token: record.nToken,
    Instrument: record.nInstrumentType,
    ISIN: record.sISINCode,
    MarketLot: record.nRegularLot,
    PriceTick: hundredth(record.nPriceTick),
    IssuedCapital: isKnown(record.nIssuedCapital) ? formatNumber(Number(record.nIssuedCapital), 2) : '',
    FaceValue: hundredth(record.nFaceValue),
    QtyFreeze: percentOf(record.nFreezePercent),
    Margin: percentOf(record.nMarginMultiplier),
    Multiplier: record.nIntrinsicValue,
    PreOpen: record.nNormal_SecurityStatus,
    SPOS: isSpecialPreOpen && trimmed(record.SPOS) === '12' ? 'Yes' : 'No',
    CallAuction: isSpecialPreOpen || trimmed(record.nPriceQuotFactor) === '5' ? 'YES' : 'No',
    StartDate: isNsel ? '' : dateOrNA(record.nBookClosureStartDate),
    EndDate: isNsel ? '' : dateOrNA(record.nBookClosureEndDate),
    ExDate: dateOrNA(record.nExDate),
    Purpose: segment === c.C_V_MSX_CASH ? '' : record.sRemarks,
  })
}
