/*
 * Asks the exchange manager what the screens ask: who may trade or look, what a ticket offers, and
 * how quantities and prices are written. `login` puts a user into the shared state and then builds
 * a manager, so a test describes its case by changing that user. Where CommonMethods is asked as
 * well, the manager also has to be stored in `g`. The expected lists are compared in order,
 * because that is the order in which they are offered.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { clsUser, type ProductGrant } from '@/core/records'
import { g } from '@/core/state'
import { clsExchManager } from '.'

/** Every segment, and what a broker usually grants. */
function login(changes: Partial<clsUser> = {}) {
  // A mask of -1 has all bits set, so no segment is refused unless a test passes a narrower mask.
  // The changes are spread last and replace these defaults.
  g.User = Object.assign(new clsUser(), {
    loginAllowed: -1,
    viewAllowed: -1,
    exchangesList: [
      'NSE_EQ',
      'BSE_EQ',
      'NSE_FO',
      'BSE_FO',
      'NSE_CUR',
      'BSE_CUR',
      'MCX_FO',
      'NCDEX_FO',
      'NSE_COMM',
    ],
    OEProductString: ['DELIVERY', 'INTRADAY', 'MTF', 'BTST', 'COVER', 'BRACKET', 'SIP'],
    ...changes,
  })
  // The manager gets nothing through its arguments, so the user must be in `g` before this line.
  return new clsExchManager(null, null)
}

// Both live in the shared state and outlast a test. A product sequence left behind would carry
// over into the lists of the next one.
beforeEach(() => {
  g.dConfigMaster.Clear()
  g.lstProductTypeSequence = []
})

describe('permissions', () => {
  test.each([
    ['nothing', '', ''],
    ['0', 0, 0],
  ])('a mask of %s lets nobody trade', (_name, loginAllowed, viewAllowed) => {
    // `isLoginAllowed` takes only a segment, so it can find this manager only through `g`.
    const manager = (g.ExchManager = login({ loginAllowed, viewAllowed }))
    expect(CommonMethods.isLoginAllowed(c.C_V_NSE_CASH)).toBe(false)
    expect(manager.populateOrderTypes('NSE', c.C_V_NSE_CASH)).toEqual([])
    expect(manager.getDetailsForOrderType('NSE', 'RL', 'EQUITIES')).toBeUndefined()
  })

  test('each segment is allowed or refused by its own bit', () => {
    const mask = c.C_V_MAPPED_BSE_CASH + c.C_V_MAPPED_NSE_DERIVATIVES
    // Shares of BSE may be traded and seen, futures of NSE only seen. The two answers below
    // therefore differ in the second segment alone.
    const manager = (g.ExchManager = login({ loginAllowed: c.C_V_MAPPED_BSE_CASH, viewAllowed: mask }))
    const segments = [c.C_V_NSE_CASH, c.C_V_NSE_DERIVATIVES, c.C_V_BSE_CASH, c.C_V_ICEX_DERIVATIVES]
    // The functions are handed over without their class, so they must work without `this`.
    expect(segments.map(CommonMethods.isLoginAllowed)).toEqual([false, false, true, false])
    expect(segments.map(CommonMethods.isMktDataAllowed)).toEqual([false, true, true, false])
    // Neither a number that is no segment, nor an empty one, nor the spot segment of MCX may pass
    // as allowed.
    expect([-1, '', c.C_V_MCX_SPOT].some(CommonMethods.isLoginAllowed)).toBe(false)
    // The order entry list of derivatives is empty because trading them is not permitted, while
    // the lookup needs only the permission to see them and so has NSE.
    expect(manager.exchangeMaster.items).toEqual({
      Exchange: ['NSE', 'BSE'],
      [c.OE_PANELTYPE_DERV]: [],
      LOOKUP: ['NSE', 'BSE'],
      [c.LOOKUP_DERV]: ['NSE'],
    })
    // Whoever sees futures also sees the shares beneath them.
    expect(manager.allowedSegments.Keys()).toEqual(['1', '2', '8'])
    expect(manager.arrExchContInfo).toEqual(['NSE'])
  })
})

test('an exchange answers to its text and to the names of its segments in position rows', () => {
  const manager = login()
  const rulesOf = (name: string) => manager.getCurrentExchange(name)?.rules
  // The keys are the names of the rules. The commodity segments of NSE and BSE share one set, and
  // currencies have rules apart from the shares of the same exchange.
  const named = {
    clsNSE: ['NSE', 'NSE_EQ', 'NSE_FO'],
    clsBSE: ['BSE', 'BSE_EQ', 'BSE_FO'],
    clsMCX: ['MCX', 'MCX_FO'],
    clsNCDEX: ['NCDEX', 'NCDEX_FO'],
    clsNSEL: ['NSEL', 'NSEL_SPOT'],
    clsMCXSX: ['MSX', 'MSX_CUR', 'MSX_EQ', 'MSX_FO'],
    clsNSX: ['NSECDS', 'NSE_CUR'],
    clsBSECDX: ['BSECDX', 'BSE_CUR'],
    clsNMCE: ['NSE COMM', 'BSE COMM', 'NSE_COMM', 'BSE_COMM'],
    clsNSEOTS: ['NSE-OTS', 'NSE_OTS'],
  }
  for (const [rules, names] of Object.entries(named))
    expect(names.map(rulesOf)).toEqual(names.map(() => rules))
})

test('positions netted across exchanges have no rules, and nobody is told of a failure', () => {
  const error = vi.spyOn(console, 'error')
  const manager = login()
  // The segment stays the same throughout, so the name alone decides. Lists come back empty rather
  // than undefined, and a caller can loop over them without a check.
  for (const name of ['EQ Combined', 'FNO Combined', 'CDS Combined', 'DGCX', '']) {
    expect(manager.populateValidity(name, c.C_V_COMBINED_CASH)).toEqual([])
    expect(manager.populateProductTypes(name, c.C_V_COMBINED_CASH, false)).toEqual([])
    expect(manager.enableDisable(name, 'EQUITIES')).toBeUndefined()
  }
  expect(error).not.toHaveBeenCalled()
})

describe('what a ticket offers', () => {
  const types = 'RL RL-MKT SL SL-MKT'
  const forShares = 'DELIVERY INTRADAY MTF BTST COVER BRACKET SIP'
  // Made from the same grants as the products for shares: DELIVERY becomes CARRYFORWARD, while
  // MTF, BTST and SIP are dropped because they don't apply to contracts.
  const forContracts = 'CARRYFORWARD INTRADAY COVER BRACKET'
  // Each row has the instrument, exchange and segment, then the order types, validities and
  // products, joined by spaces.
  test.each([
    ['RELIANCE', 'NSE', c.C_V_NSE_CASH, `${types} CA`, 'DAY IOC GTD', forShares],
    ['RELIANCE', 'BSE', c.C_V_BSE_CASH, types, 'EOSESS EOTODY IOC GTD', forShares],
    ['NIFTY future', 'NSE', c.C_V_NSE_DERIVATIVES, types, 'DAY IOC', forContracts],
    ['SENSEX option', 'BSE', c.C_V_BSE_DERIVATIVES, types, 'DAY IOC', forContracts],
    ['USDINR future', 'NSECDS', c.C_V_NSX_DERIVATIVES, types, 'DAY IOC', forContracts],
    ['USDINR future', 'BSECDX', c.C_V_BSECDX_DERIVATIVES, types, 'DAY IOC', forContracts],
    ['GOLD future', 'MCX', c.C_V_MCX_DERIVATIVES, types, 'DAY IOC GTD GTC EOS', forContracts],
    ['GUARSEED future', 'NCDEX', c.C_V_NCDEX_DERIVATIVES, types, 'DAY IOC GTD GTC', forContracts],
    ['GOLD future', 'NSE COMM', c.C_V_NSECOMM_DERIVATIVES, types, 'DAY IOC', forContracts],
    // Not in the list of the client's exchanges: no products, not those of the question before.
    ['GOLD future', 'BSE COMM', c.C_V_BSECOMM_DERIVATIVES, types, 'DAY IOC EOS', ''],
    ['GOLD spot', 'MCX', c.C_V_MCX_SPOT, '', '', ''],
  ])('%s on %s', (_name, exchange, segment, orderTypes, validities, products) => {
    const manager = login()
    // Asks about shares first, so that products left over from this question would show up in the
    // rows that expect none.
    manager.populateProductTypes('NSE', c.C_V_NSE_CASH, false)
    expect(manager.populateOrderTypes(exchange, segment).join(' ')).toBe(orderTypes)
    expect(manager.populateValidity(exchange, segment).join(' ')).toBe(validities)
    // The segment is passed as text here and as a number above; both must be understood.
    expect(manager.populateProductTypes(exchange, String(segment), false).join(' ')).toBe(products)
  })

  test('a screen may empty the lists that it got', () => {
    const manager = login()
    // A function, so that each call asks the manager again.
    const lists = () => [
      manager.populateOrderTypes('NSE', 1),
      manager.populateValidity('NSE', 1),
      manager.populateProductTypes('NSE', 1, false),
      manager.populateInstrument('NSE', c.C_V_ORDERENTRY_PAGE),
      manager.populateMarginDD(),
    ]
    // The copy matters: if the manager handed out its own arrays, emptying them would empty
    // `before` too, and the comparison would pass wrongly.
    const before = structuredClone(lists())
    // Setting the length empties the array itself, as a screen would, and not just a variable that
    // refers to it.
    for (const list of lists()) list.length = 0
    expect(lists()).toEqual(before)
  })

  test('a spread in NSE futures is for the day only; other exchanges take immediate ones too', () => {
    // The method is taken off its manager and must work when called alone. It expects the mapped
    // id of a segment, unlike `populateValidity`. The second argument chooses the list: 1, also as
    // text, includes DAY, and 0 leaves it out.
    const { populateValidityForSpread: validities } = login()
    expect(validities(c.C_V_MAPPED_NSE_DERIVATIVES, 1)).toEqual(['DAY'])
    expect(validities(c.C_V_MAPPED_MCX_DERIVATIVES, '1')).toEqual(['DAY', 'IOC'])
    expect(validities(c.C_V_MAPPED_NSE_DERIVATIVES, 0)).toEqual(['IOC'])
    expect(validities(c.C_V_MAPPED_BSE_DERIVATIVES, 0)).toEqual(['IOC', 'AON'])
  })
})

describe('products', () => {
  const of = (manager: clsExchManager, exchange: string, segment: number, withoutBracket = false) =>
    manager.populateProductTypes(exchange, segment, withoutBracket)

  test('each is offered once', () => {
    // For contracts DELIVERY turns into CARRYFORWARD, which is granted as well, so without a check
    // it would appear twice.
    const manager = login({ OEProductString: ['DELIVERY', 'CARRYFORWARD', 'MTF', 'PTST'] })
    expect(of(manager, 'NSE', c.C_V_NSE_DERIVATIVES)).toEqual(['CARRYFORWARD'])
  })

  test("brokers with names of their own call intraday trades in shares 'MARGIN'", () => {
    // One name of the broker's own is enough to switch to MARGIN. The list still holds the
    // internal names; the description "MIS" does not appear in it.
    const manager = login({ dynamicproductTypes: [{ sDefaultProductType: 'Margin', sDescription: 'MIS' }] })
    expect(of(manager, 'NSE', c.C_V_NSE_CASH, true)).toEqual([
      'DELIVERY',
      'MARGIN',
      'MTF',
      'BTST',
      'COVER',
      'SIP',
    ])
    // Contracts keep INTRADAY even for such a broker. Asking without bracket orders removes
    // BRACKET from both lists.
    expect(of(manager, 'NSE', c.C_V_NSE_DERIVATIVES, true)).toEqual(['CARRYFORWARD', 'INTRADAY', 'COVER'])
  })

  test('an older back office grants them by segment, and the broker may set their sequence', () => {
    // The sequence only sorts and grants nothing: MTF stands in it but is missing from the result,
    // as the grant for NSE futures lacks it.
    g.lstProductTypeSequence = [
      { nExchangeId: 3, sDefaultProductType: 'CARRY', sProductType: 'CARRYFORWARD' },
      { nExchangeId: 3, sDefaultProductType: 'INTRADAY', sProductType: 'INTRADAY' },
      { nExchangeId: 3, sDefaultProductType: 'MTF', sProductType: 'MTF' },
      { nExchangeId: 3, sDefaultProductType: 'COV', sProductType: 'COVERED' },
    ]
    // In this form each record names a mapped segment, as a number or as text, and joins its
    // products with "$".
    const manager = login({
      OEProductString: [
        {
          nMarketSegmentId: c.C_V_MAPPED_NSE_DERIVATIVES,
          sProductType: 'BRACKET$COVER$INTRADAY$CARRYFORWARD',
        },
        { nMarketSegmentId: `${c.C_V_MAPPED_BSE_CASH}`, sProductType: 'MTF$DELIVERY' },
      ],
    })
    // The grant lists these in the opposite order. BRACKET has no place in the sequence and goes
    // to the end.
    expect(of(manager, 'NSE', c.C_V_NSE_DERIVATIVES)).toEqual([
      'CARRYFORWARD',
      'INTRADAY',
      'COVER',
      'BRACKET',
    ])
    // The sequence doesn't touch shares of BSE, so MTF stays ahead of DELIVERY as granted.
    expect(of(manager, 'BSE', c.C_V_BSE_CASH)).toEqual(['MTF', 'DELIVERY'])
  })

  test('a list that can not be read costs the products, not the permission to trade', () => {
    // The failure is expected, so the spy also keeps it out of the test output.
    const error = vi.spyOn(console, 'error').mockImplementation(() => {})
    g.lstProductTypeSequence = [{ nExchangeId: 1, sDefaultProductType: 'MTF', sProductType: 'MTF' }]
    // The record has no product text, hence the cast. Reading it throws a TypeError, which the
    // manager catches and logs.
    const manager = login({ OEProductString: [{ nMarketSegmentId: c.C_V_MAPPED_NSE_CASH } as ProductGrant] })
    expect(error).toHaveBeenCalledWith('[clsExchManager.FillProductMaster]', expect.any(TypeError))
    // Permissions and order types must survive the failed product list, so that the user can still
    // trade.
    expect(manager.loginAllowed.getItem(c.C_V_NSE_CASH)).toBe('ON')
    expect(manager.populateOrderTypes('NSE', c.C_V_NSE_CASH)).toContain('RL')
  })
})

describe('quantities and prices', () => {
  // Segment, lot and locator of the scrip master; then the unit, the step of an order, and the decimals.
  test.each([
    ['RELIANCE', c.C_V_NSE_CASH, 1, '100', 'Qty', 1, 2],
    ['NIFTY future', c.C_V_NSE_DERIVATIVES, '50', '100', 'Qty', 50, 2],
    ['GUARSEED future', c.C_V_NCDEX_DERIVATIVES, 50, '100', 'Qty', 50, 2],
    ['GOLD future', c.C_V_MCX_DERIVATIVES, 100, '100', 'Lot', 1, 2],
    ['GOLD future of NSE', c.C_V_NSECOMM_DERIVATIVES, 100, '100', 'Lot', 1, 2],
    ['USDINR future of NSE', c.C_V_NSX_DERIVATIVES, 1000, '10000000', 'Lot', 1, 4],
    ['USDINR future of BSE', c.C_V_BSECDX_DERIVATIVES, 1000, '10000000', 'Lot', 1, 4],
    ['USDINR future of MSX', c.C_V_MSX_DERIVATIVES, 1000, '10000', 'Lot', 1, 4],
    ['a share of MSX', c.C_V_MSX_CASH, 1, '100', 'Qty', 1, 2],
    ['a future of MSX', c.C_V_MSX_FAO, 25, '100', 'Lot', 1, 2],
    ['a netted position', c.C_V_COMBINED_FNO, 0, '100', 'Qty', 1, 2],
  ])('%s', (_name, segment, lot, locator, caption, step, decimals) => {
    const manager = login()
    // Where the unit is a lot, an order grows by 1 whatever the lot size: 1 for a lot of 1000.
    // Where it is a quantity, it grows by the lot: 50 for the NIFTY future, whose lot arrives as
    // text. A lot of 0 still gives a step of 1.
    expect(manager.getQtyLotCaption(segment, lot, false)).toBe(caption)
    expect(manager.getQtyIncVal(segment, lot)).toBe(step)
    // Rows may lack the locator: "0", "" or nothing at all.
    const precisions = [locator.length - 1, 0, -1, NaN].map((digits) =>
      manager.returnPrecisionForPrice(segment, digits),
    )
    // All four must agree, so the segment has the last word. The locator 10000000 has seven zeros,
    // yet currency prices show four decimals; 0, -1 and NaN digits give the same.
    expect(precisions).toEqual([decimals, decimals, decimals, decimals])
  })
})

test('a view may ask while it is drawn: nothing in the manager is reactive', () => {
  // Vue wraps an object that is read from reactive state in a proxy unless the object opts out, so
  // the manager is placed inside such a state.
  const state = reactive({ manager: login() })
  // Two reads must return the same object; a dictionary built anew on each read would fail here.
  expect(state.manager.dcProductType).toBe(state.manager.dcProductType)
  expect(reactive(state.manager)).toBe(state.manager)
})
