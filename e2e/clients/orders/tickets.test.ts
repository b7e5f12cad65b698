import { beforeAll, expect, test } from 'vitest'
import { g } from '@/core/state'
import { scripName } from '@/core/widgets/scrip-name'
import { clsExchManager } from '@/exchange'
import { clsTradingMethod } from '@/market'
import { tickOf, type Instrument } from '../../../sandbox/market/instrument'
import { configure, logIn } from '../app'
import { isTraded, samples, scripOf } from '../sample-scrips'

const optional = ['BuySell', 'OrderType', 'Validity', 'DiscQty', 'TriggerPrice', 'ProdPer', 'COL']

/** Queries the exchange rules as an order ticket does when it opens. */
function ticket(row: Instrument) {
  const scrip = scripOf(row)
  const { ExchangeName: exchange, InstrumentName: instrument, MarketLot: lot, scripDet } = scrip
  const segment = scripDet.MktSegId
  const rules = g.ExchManager
  const [orderTypes, validities, products] = [
    rules.populateOrderTypes(exchange, segment),
    rules.populateValidity(exchange, segment),
    rules.populateProductTypes(exchange, segment, false),
  ]
  const fields = (orderType: string, price: string) => {
    if (!orderTypes.some((offered) => offered === orderType)) return '-'
    rules.enableDisable(exchange, instrument)
    rules.getDetailsForOrderType(exchange, orderType, instrument)
    rules.getDetailsForValidity(exchange, validities[0]!, instrument, orderType)
    const [flags, percentage] = rules.getDetailsForMktProtPerc(
      exchange,
      scripDet.MapMktSegId,
      price,
      segment,
      '',
      products[0] ?? '',
    )!
    const shown = optional.filter((field) => flags.getItem(`has${field}`)).join(' ')
    const brief = shown.replace('BuySell OrderType Validity', 'usual')
    return (percentage ? brief.replace('ProdPer', `ProdPer=${percentage}`) : brief) || 'none'
  }
  const decimals = rules.returnPrecisionForPrice(segment, String(scrip.DecimalLocator).length - 1)
  return [
    `${row.ExchangeSegment} ${instrument}`,
    scrip.symbol,
    `${rules.getQtyIncVal(segment, lot)} ${rules.getQtyLotCaption(segment, lot, false)}`,
    (scrip.PriceTick / Number(scrip.DecimalLocator)).toFixed(decimals),
    ...[orderTypes, validities, products].map((list) => list.join(' ') || '-'),
    fields('RL', '100'),
    fields('RL-MKT', ''),
    fields('SL', '100'),
  ]
}

function table(rows: Instrument[]) {
  const head = ['Segment', 'Symbol', 'Step', 'Tick', 'Order types', 'Validities', 'Products']
  const lines = [[...head, 'Fields: limit', 'market', 'stop-loss'], ...rows.map(ticket)]
  const width = (column: number) => Math.max(...lines.map((line) => line[column]!.length))
  return lines
    .map(
      (line) =>
        `${line
          .map((cell, at) => cell.padEnd(width(at)))
          .join(' | ')
          .trimEnd()}\n`,
    )
    .join('')
}

beforeAll(async () => {
  await configure()
  await logIn('ZOLT01')
})

test('the app reads every kind of contract as the broker means it', () => {
  for (const row of samples().filter(isTraded)) {
    const scrip = scripOf(row)
    const segment = scrip.scripDet.MktSegId
    const name = `${row.ExchangeSegment} ${row.sSecurityDesc}`
    expect([segment, scrip.scripDet.MapMktSegId], name).toEqual([row.nSegmentId, row.nMarketSegmentId])
    expect(clsTradingMethod.getApiExchangeName(segment), name).toBe(row.ExchangeSegment)
    expect(scrip.displayExpiryDate, name).toBe(row.nExpiryDate1)
    expect(clsTradingMethod.removeExpiriedScrip(scrip.expiryInMilliSec), name).toBe(true)
    for (const id of [segment, row.nMarketSegmentId])
      expect(Number(clsTradingMethod.ConvertToRe(row.nPriceTick, id, row.nPriceBdAttribute)), name).toBe(
        tickOf(row),
      )
    const contract = row.nSpread ? /^[A-Z]{3}-[A-Z]{3} \d\d[A-Z]{3}'\d\d FUT$/ : /^$|^\d\d [A-Z]{3} \S+/
    expect(scripName(scrip, 'Watchlist')?.contract, name).toMatch(contract)
  }
})

// The snapshot shows what a changed rule does to each market; `vitest -u` accepts the change.
test('what a ticket offers in each segment', async () => {
  const contracts = samples().filter((row) => !row.nSpread)
  const own = contracts.filter(isTraded)
  const tables = [`The practice client\n\n${table(own)}`]

  const all = [...new Set(contracts.map((row) => row.ExchangeSegment))]
  Object.assign(g.User, { loginAllowed: -1, viewAllowed: -1, exchangesList: all })
  g.ExchManager = new clsExchManager()
  tables.push(
    `A client who may trade everywhere has these too\n\n${table(contracts.filter((row) => isTraded(row) && !own.includes(row)))}`,
  )
  await expect(tables.join('\n')).toMatchFileSnapshot('./tickets.txt')
})
