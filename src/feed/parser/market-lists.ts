/*
 * Reads the lists of top gainers or losers and of the most active scrips. Both messages have a
 * head, read by tag, and then one field for each row, which is split into a dictionary of its own.
 * A row's locator is settled first, because it decides how the prices of that row are divided and
 * rounded. The two lists differ in when they accept the locator that a row names. Rows are pushed
 * one by one, so a failure midway leaves the earlier ones in the list.
 */
import { clsConstants as c } from '@/core/constants'
import type { Dictionary } from '@/core/dictionary'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber, toWhole } from '@/market/figures/numbers'
import { clsMostActiveResponse, clsTopGainersResponse } from '../records'
import { priceFormatter } from './figures'
import { reading } from './operation'

type Row = Dictionary<string>
const textOf = (row: Row, tag: string | number) => row.getItem(tag) ?? ''

/** The rows are the fields after the one that says how many there are; one without a token is none. */
function rowsOf(message: string): Row[] {
  // The counting field is found by its tag and "=", so a longer tag with the same beginning
  // doesn't match. Without that field there are no rows.
  const fields = message.split(c.C_S_FIELD_DELIMITER)
  const start = c.C_S_TAG_NOOFRECORDS + c.C_S_NAMEVALUE_DELIMITER
  const before = fields.findIndex((field) => field.startsWith(start))
  return before < 0 ? [] : fields.slice(before + 1).map((row) => clsTradingMethod.RecordDelimitLookUp(row))
}
/**
 * Drops fields after the count that are no scrips, such as a trailing "3=none".
 */
const isScrip = (row: Row) => row.ContainsKey(c.C_S_TAG_SCRIPTOKEN)

/**
 * In these segments the locator is ten million as soon as a row names one at all, whatever its
 * value.
 */
const sevenDecimals = new Set<number>([
  c.C_V_NSX_DERIVATIVES,
  c.C_V_NSX_SPOT,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_BSECDX_SPOT,
])
const withOwnLocator = new Set<number>([c.C_V_MSX_DERIVATIVES, c.C_V_BFX_DERIVATIVES, c.C_V_MSX_FAO])

/**
 * Hands back the price function along with the detail, so that the caller's other prices use the
 * same locator and decimals as the strike price.
 */
function scripDetail(row: Row, segment: number, locator: string) {
  const detail = new clsScripDetail()
  detail.scripDet = new clsScripKey(segment, textOf(row, c.C_S_TAG_SCRIPTOKEN))
  detail.symbol = textOf(row, c.C_S_TAG_SYMBOL)
  detail.Series = textOf(row, c.C_S_TAG_SERIES)
  detail.InstrumentName = textOf(row, c.C_S_TAG_INSTRUMENTID)
  detail.ExpiryDate = textOf(row, c.C_S_TAG_EXPIRYDATE)
  detail.OptionType = textOf(row, c.C_S_TAG_OPTIONTYPE)
  detail.DecimalLocator = locator
  const decimals = clsTradingMethod.quoteDecimals(locator, detail.scripDet.MapMktSegId)
  // A missing price is formatted as 0, not as empty text. With locator 100 and two decimals,
  // "294505" becomes "2945.05".
  const price = (tag: string) => priceFormatter(textOf(row, tag) || 0, toWhole(locator), decimals)
  detail.StrikePrice = price(c.C_S_TAG_STRIKEPRICE)
  return { detail, price }
}

/** What locator a row names, as far as it counts in its segment. */
function locatorOf(row: Row, segment: number, otherwise: (named: string) => string) {
  // The order of the checks matters: a row with no locator, or with "0", gets 100 even in a
  // segment of seven decimals. Only what passes both checks reaches the caller's own rule.
  const named = textOf(row, c.C_S_TAG_DECIMALLOCATOR)
  if (!named || named === '0') return '100'
  return sevenDecimals.has(segment) ? '10000000' : otherwise(named)
}

export const processTopGainerResponse = reading(
  'processTopGainerResponse',
  () => new clsTopGainersResponse(),
  (list, message) => {
    const fields = clsTradingMethod.LookUp(message)
    const segment = toWhole(clsTradingMethod.FindValue(message, c.C_S_TAG_MKTSEGID))
    list.MarketType = toWhole(fields.getItem(c.C_S_TAG_MARKETTYPE))
    // The count as sent; it can be higher than the number of rows kept.
    list.NoOfRecords = textOf(fields, c.C_S_TAG_NOOFRECORDS)
    const rows = rowsOf(message)
    for (const row of rows.filter(isScrip)) {
      const { detail, price } = scripDetail(
        row,
        segment,
        locatorOf(row, segment, (named) => named),
      )
      const traded = price(c.C_S_TAG_LTP)
      const before = price(c.C_S_TAG_PREVCLOSEPRICE)
      const sign = textOf(row, c.C_S_TAG_CHANGEINDICATOR)
      // The first row speaks for the whole list, provided it names a scrip. Any sign but "-", a
      // missing one included, makes it a list of gainers.
      if (row === rows[0]) list.ResponseType = sign === '-' ? c.C_S_LOSERS : c.C_S_GAINERS
      // The sign is put before the figures as text, hence the absolute difference: 2945.05 after
      // 2930.00 with sign "-" gives "(-15.05)". The difference is taken from the formatted prices,
      // so it agrees with what is displayed.
      list.TopGainerData.push({
        ScripDetail: detail,
        TradedPrice: traded,
        PrevClosePrice: before,
        ChangeMarketIndicator: sign,
        PercentChanged: `${sign} ${toDecimals(textOf(row, c.C_S_TAG_PERCENTAGECHANGE) || 0, 2)}`,
        NetChangeInRs: `(${sign}${toDecimals(Math.abs(Number(traded) - Number(before)), 2)})`,
      })
    }
  },
)

export const processMostActiveResponse = reading(
  'processMostActiveResponse',
  () => new clsMostActiveResponse(),
  (list, message) => {
    const fields = clsTradingMethod.LookUp(message)
    const segment = toWhole(clsTradingMethod.FindValue(message, c.C_S_TAG_MKTSEGID))
    list.MarketType = toWhole(fields.getItem(c.C_S_TAG_MARKETTYPE))
    list.NoOfRecords = textOf(fields, c.C_S_TAG_NOOFRECORDS)
    list.Mode = toWhole(fields.getItem(c.C_S_TAG_BCASTREQTYPE))
    // An amount that is missing or no number becomes "0.00".
    const amount = (row: Row, tag: number) => toDecimals(toNumber(row.getItem(tag)) || 0, 2)
    for (const row of rowsOf(message).filter(isScrip)) {
      // Here the locator a row names counts only in the few segments with their own; elsewhere 100
      // takes its place.
      const locator = locatorOf(row, segment, (named) => (withOwnLocator.has(segment) ? named : '100'))
      list.MostActiveData.push({
        ScripDetail: scripDetail(row, segment, locator).detail,
        Value: amount(row, c.C_V_TAG_VALUE),
        Volume: amount(row, c.C_V_TAG_VOLUME),
      })
    }
  },
)
