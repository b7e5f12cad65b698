/*
 * Builds a clsExchange for one rule set at a time and checks what it answers about ticket fields,
 * market protection, segments, contract errors and market states. An exchange keeps its flags
 * between calls, so the order of calls within a test is part of what is tested. Protection
 * percentages and error texts come from the shared state in `g`, which the tests fill themselves.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import type { Dictionary } from '@/core/dictionary'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { clsExchange } from './exchange'
import type { RuleSet } from './exchanges'

// The exchanges read `g` when they are asked, so a percentage or message left over from one test
// would change the answers in the next.
beforeEach(() => {
  g.User = new clsUser()
  g.dMsgMaster.Clear()
})

/** "DiscQty Day": the fields of an order, not those that name the contract, that don't apply. */
const without = (fields: Dictionary<boolean>) =>
  ['OrderType', 'Validity', 'ProductType', 'DiscQty', 'TriggerPrice', 'Day', 'COL']
    .filter((field) => !fields.getItem(`has${field}`))
    .join(' ')

describe('fields of a ticket', () => {
  // What a ticket leaves out for a limit and for a stop-loss order, both for the day.
  test.each<[RuleSet, string, string, string]>([
    ['clsNSE', 'EQUITIES', 'TriggerPrice Day COL', 'DiscQty Day COL'],
    ['clsNSE', 'FUTSTK', 'DiscQty TriggerPrice Day', 'DiscQty Day'],
    ['clsNSE', 'OPTIDX', 'DiscQty TriggerPrice Day', 'DiscQty Day'],
    ['clsBSE', 'EQUITIES', 'TriggerPrice Day COL', 'DiscQty Day COL'],
    ['clsBSE', 'OPTIDX', 'DiscQty TriggerPrice Day COL', 'DiscQty Day COL'],
    ['clsNSX', 'FUTCUR', 'TriggerPrice Day', 'DiscQty Day'],
    ['clsBSECDX', 'OPTCUR', 'TriggerPrice Day', 'DiscQty Day'],
    ['clsMCX', 'FUTCOM', 'TriggerPrice Day COL', 'Day COL'],
    ['clsMCX', 'AUCBI', 'DiscQty Day COL', 'DiscQty Day COL'],
    ['clsNCDEX', 'FUTCOM', 'TriggerPrice Day COL', 'Day COL'],
    ['clsNMCE', 'FUTCOM', 'DiscQty TriggerPrice Day COL', 'DiscQty Day COL'],
    ['clsMCXSX', 'EQUITIES', 'TriggerPrice Day COL', 'Day COL'],
  ])('%s %s', (rules, instrument, limit, stopLoss) => {
    // One exchange serves both tickets, so the stop-loss ticket also proves that nothing of the
    // limit ticket survives.
    const exchange = new clsExchange(rules)
    const ticket = (orderType: string) => {
      // Has to come first: it rebuilds all flags from the initial ones and would wipe out what the
      // order type and validity had set.
      exchange.enableDisable(instrument)
      exchange.getDetailsForOrderType(orderType, instrument)
      // Flags accumulate, so this last copy shows the effect of all three calls. For NSE equities
      // a limit order lacks the trigger price, a stop-loss order lacks the disclosed quantity, and
      // DAY leaves both without a last day.
      return without(exchange.getDetailsForValidity('DAY', instrument, orderType))
    }
    expect([ticket('RL'), ticket('SL')]).toEqual([limit, stopLoss])
  })

  test('one instrument leaves nothing behind for the next', () => {
    const ncdex = new clsExchange('clsNCDEX')
    expect(without(ncdex.enableDisable('NCDEXCOMDTY'))).toBe('OrderType Validity DiscQty COL')
    // Same object as above: only COL may be missing now, because `enableDisable` starts from the
    // initial flags and not from those of NCDEXCOMDTY.
    expect(without(ncdex.enableDisable('FUTCOM'))).toBe('COL')
  })

  test('a market order keeps its protection field, whatever the ticket before was about', () => {
    const mcx = new clsExchange('clsMCX')
    g.User.marketProtPercList.Add(c.C_V_MAPPED_MCX_DERIVATIVES, '250')
    mcx.getDetailsForValidity('DAY', 'OPTFUT', 'RL')
    // An empty price makes the protection field apply, which sets `hasProdPer`. No `enableDisable`
    // follows, so the next two calls work on this flag and must leave it on, although they name
    // other instruments.
    mcx.getDetailsForMktProtPerc(c.C_V_MAPPED_MCX_DERIVATIVES, '', 5, '', 'INTRADAY')
    expect(mcx.getDetailsForValidity('DAY', 'FUTCOM', 'RL-MKT').getItem('hasProdPer')).toBe(true)
    expect(mcx.getDetailsForOrderType('RL-MKT', 'FUTIDX').getItem('hasProdPer')).toBe(true)
    g.User.marketProtPercList.Clear()
  })

  test('immediate orders disclose everything and have no last day', () => {
    const nse = new clsExchange('clsNSE')
    nse.enableDisable('EQUITIES')
    expect(without(nse.getDetailsForValidity('GTD', 'EQUITIES', 'RL'))).toBe('COL')
    // Starts from the flags that GTD left, where quantity and day still applied, so IOC itself
    // must switch both off.
    expect(without(nse.getDetailsForValidity('IOC', 'EQUITIES', 'RL'))).toBe('DiscQty Day COL')
    // The instrument changes without a reset; the validity rule for futures must not bring the two
    // fields back.
    expect(without(nse.getDetailsForValidity('IOC', 'FUTIDX', 'RL'))).toBe('DiscQty Day COL')
  })

  test('a screen may empty the flags that it got', () => {
    const nse = new clsExchange('clsNSE')
    // Clears only the returned dictionary, which is built anew on each read. Were it the
    // exchange's own, `hasQty` would be gone in the next answer, since order type rules change
    // only the flags they name.
    nse.enableDisable('EQUITIES').Clear()
    expect(nse.getDetailsForOrderType('RL', 'EQUITIES').getItem('hasQty')).toBe(true)
  })
})

describe('market protection', () => {
  const mcx = c.C_V_MAPPED_MCX_DERIVATIVES
  const msx = c.C_V_MAPPED_MSX_CASH
  const bseCurrency = c.C_V_MAPPED_BSECDX_DERIVATIVES
  // Price, price of the second leg, product; then whether the field applies, and what it begins with.
  test.each<[RuleSet, number, string | number, string, string, boolean, number | '']>([
    ['clsNSE', 1, '', '', 'DELIVERY', false, ''],
    ['clsNSE', 1, '100', '', 'BRACKET', true, ''],
    ['clsBSE', 8, '0.00', '', 'DELIVERY', true, ''],
    ['clsBSE', 8, '100', '99', 'BRACKET', false, ''],
    ['clsBSE', 8, '100', '', 'BRACKET', true, ''],
    ['clsMCX', mcx, 0, '', 'INTRADAY', true, 2.5],
    ['clsMCX', mcx, '62480', '', 'INTRADAY', false, ''],
    ['clsMCXSX', msx, '', '', 'DELIVERY', false, 0],
    ['clsMCXSX', c.C_V_MAPPED_MSX_DERIVATIVES, '', '', 'INTRADAY', false, ''],
    ['clsBSECDX', bseCurrency, '', '', 'INTRADAY', true, ''],
  ])('%s %i: %o and %o for %s', (rules, segment, price, secondPrice, product, applies, percentage) => {
    // The list holds hundredths of a percent as text: '250' comes back as 2.5. The entry is
    // present in every row, so the empty result for MCX at 62480 is due to the price, not to a
    // missing percentage.
    g.User.marketProtPercList.Add(mcx, '250')
    // A configured zero comes back as the number 0, which differs from the '' of a segment without
    // an entry.
    g.User.marketProtPercList.Add(msx, '0')
    const exchange = new clsExchange(rules)
    exchange.enableDisable('FUTCOM')
    // The id goes in as text though the list was filled with the constant itself; both must find
    // the same entry.
    const answer = exchange.getDetailsForMktProtPerc(String(segment), price, 0, secondPrice, product)
    expect([answer[0].getItem('hasProdPer'), answer[1], answer[2]]).toEqual([applies, percentage, percentage])
  })

  test('without a list from the broker there is nothing to propose', () => {
    const [, percentage] = new clsExchange('clsMCX').getDetailsForMktProtPerc(mcx, '', 5, '', 'INTRADAY')
    expect(percentage).toBe('')
  })
})

test('an exchange knows the segment of each instrument, and how that segment is scaled and mapped', () => {
  const msx = new clsExchange('clsMCXSX')
  const about = (instrument: string) => {
    // An instrument that the exchange doesn't list, here FUTCOM, becomes -1, and the two lookups
    // by that id then fall back to 0.
    const segment = msx.dcMarketSegementId.getItem(instrument) ?? -1
    return [segment, msx.dcDecimalLoc.getItem(segment) ?? 0, msx.dcMapMarketSegementId.getItem(segment) ?? 0]
  }
  expect(['OPTCUR', 'EQUITIES', 'CUR', 'FUTCOM'].map(about)).toEqual([
    [c.C_V_MSX_DERIVATIVES, 10000, c.C_V_MAPPED_MSX_DERIVATIVES],
    [c.C_V_MSX_CASH, 100, c.C_V_MAPPED_MSX_CASH],
    [c.C_V_MSX_SPOT, 0, c.C_V_MAPPED_MSX_SPOT],
    [-1, 0, 0],
  ])
})

test('a contract is named by exactly its own parts', () => {
  // Each message text is its own code, so the expected errors can be read as codes.
  for (const code of [26, 27, 34, 35, 39]) g.dMsgMaster.Add(`KXQT${code}`, `${code}`)
  const errors = (rules: RuleSet, selection: object) => new clsExchange(rules).validateScripDetails(selection)
  expect(errors('clsNSE', { SelInstrument: 'EQUITIES' })).toEqual(['26', '27'])
  expect(errors('clsNSE', { SelInstrument: 'EQUITIES', SelSymbol: 'M&M', SelSeries: 'EQ' })).toEqual([])
  const option = { SelInstrument: 'OPTFUT', SelSymbol: 'GOLD', SelExpDate: '26JUN2025' }
  // The expiry date is given, so only the two parts peculiar to an option, strike price and option
  // type, are reported.
  expect(errors('clsMCX', option)).toEqual(['34', '35'])
  expect(errors('clsMCX', { ...option, SelStrikePrice: 62000, SelOptionType: 'CE' })).toEqual([])
  // The # is refused in a symbol, while the & of M&M passed above.
  expect(errors('clsMCX', { SelInstrument: 'EQUITIES', SelSymbol: 'GOLD#' })).toEqual(['39'])
})

test('the state of a market comes from its sessions', () => {
  const nse = new clsExchange('clsNSE')
  expect(nse.getStatus(c.C_V_NSE_CASH)).toBe('Unavailable')
  nse.populateMarketStatus('1', '1', '0', '')
  nse.populateMarketStatus('2', '1', '2', '')
  nse.populateMarketStatus('3', '7', '1', '')
  // Segment 3 got a message too, but it isn't traded under these rules, so its state stays an
  // empty text instead of 'Unavailable'.
  expect([1, 2, 3].map((segment) => nse.getStatus(segment))).toEqual(['Pre Open', 'Close', ''])
  // A later session replaces the state shown for its segment: 'Close' gives way to 'AMO', and 'Pre
  // Open' to 'Extended Market'.
  nse.populateMarketStatus('2', '2', '1', '')
  nse.populateMarketStatus('1', '7', '1', '')
  expect([1, 2].map((segment) => nse.getStatus(segment))).toEqual(['AMO', 'Extended Market'])

  nse.populateMarketStatus('1', '12', '1', '3')
  // For session 6 the row carries '6' as its number, not the '9' passed here, whereas session 12
  // keeps the '3' it was given.
  nse.populateMarketStatus('1', '6', '0', '9')
  expect(nse.getAuctionStatusData()).toEqual([
    { SessionType: 'Call Auction', SessionNumber: '3', SessionStatus: 'Open' },
    { SessionType: 'Call Auction 2', SessionNumber: '6', SessionStatus: 'Close' },
  ])
})
