/*
 * Guards the segment table and what is derived from it: conversions between the two kinds of id,
 * names, permission masks and position groups. Several tests walk the whole table, so a new row is
 * checked as soon as it is added. The others pin the defaults that callers receive for segments a
 * conversion leaves out. User and configuration live in the shared `g`, which is reset before each
 * test.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c, clsAppConfigConstants } from '@/core/constants'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { clsTradingMethod as trading } from '..'
import { segments } from './segments'

beforeEach(() => {
  g.User = new clsUser()
  g.dConfigMaster.Clear()
})

test('no two segments share a number, and a mask can tell them apart', () => {
  const ids = segments.map(({ id }) => id)
  // Segments without a bit all carry -1, which would otherwise count as a duplicate.
  const mapped = segments.map(({ mappedId }) => mappedId).filter((id) => id !== -1)
  expect(new Set(ids).size).toBe(ids.length)
  expect(new Set(mapped).size).toBe(mapped.length)
  // A mapped id must be a power of two, or a sum of ids could stand for more than one set of
  // segments.
  expect(mapped.filter((id) => !Number.isInteger(Math.log2(id)))).toEqual([])
  // -1 has every bit set, so the whole list of maskable segments comes back.
  expect(trading.getAllowedSegmentList(-1)).toHaveLength(21)
})

describe('conversions', () => {
  test.each([
    [c.C_V_BSE_CASH, c.C_V_MAPPED_BSE_CASH],
    [c.C_V_NSECOMM_DERIVATIVES, c.C_V_MAPPED_NSECOMM_DERIVATIVES],
    [c.C_V_NSX_DERIVATIVES, c.C_V_MAPPED_NSX_DERIVATIVES],
    [c.C_V_OFS_IPO_BONDS, c.C_V_MAPPED_OFS_IPO_BONDS],
  ])('segment %i is %i in the scrip master, as number and as text', (id, mapped) => {
    expect([trading.getMappedMarketSegmentId(id), trading.getMappedMarketSegmentId(`${id}`)]).toEqual([
      mapped,
      mapped,
    ])
    expect([trading.GetMarketSegmentID(mapped), trading.GetMarketSegmentID(`${mapped}`)]).toEqual([id, id])
  })

  test('each conversion has its own gaps and defaults', () => {
    // UCX has a mapped id in the table but is excluded from this conversion; the combined segment
    // below has none to give.
    expect(trading.getMappedMarketSegmentId(c.C_V_UCX_DERIVATIVES)).toBe(-1)
    expect(trading.getMappedMarketSegmentId(c.C_V_COMBINED_CASH)).toBe(-1)
    expect(trading.GetMarketSegmentID(c.C_V_MAPPED_DGCX_SPOT)).toBe(-1)
    expect(trading.GetMarketSegmentID('')).toBe(-1)
    expect(trading.ConvertFromMappedSegmentIdToNormal(c.C_V_MAPPED_DGCX_SPOT)).toBe(c.C_V_DGCX_SPOT)
    expect(trading.ConvertFromMappedSegmentIdToNormal(c.C_V_MAPPED_NSECOMM_DERIVATIVES)).toBe(1)
    // As a number, 8 would be BSE cash; as a text it falls to the default, NSE cash.
    expect(trading.ConvertFromMappedSegmentIdToNormal('8')).toBe(1)
  })

  test('derivatives and the market beneath them', () => {
    expect(trading.getSpotMarketSegmentId(`${c.C_V_MAPPED_MSX_FAO}`)).toBe(c.C_V_MAPPED_MSX_CASH)
    // The lookup runs from derivatives to cash only, so a cash segment is not found.
    expect(trading.getSpotMarketSegmentId(c.C_V_MAPPED_NSE_CASH)).toBe(-1)
    expect(trading.getSpotFutureSegmentId(c.C_V_MAPPED_BFX_SPOT)).toBe(c.C_V_MAPPED_BFX_DERIVATIVES)
    // Cash segments have no way back to their derivatives and are returned unchanged, unlike spot
    // segments.
    expect(trading.getSpotFutureSegmentId(c.C_V_MAPPED_NSE_CASH)).toBe(c.C_V_MAPPED_NSE_CASH)
  })

  test('option chains are searched in the whole exchange, elsewhere where the user may look', () => {
    g.User.viewAllowed = '1'
    // 12 is 4 + 8, both BSE segments, although the user's own mask is just 1.
    expect(trading.getViewAllowedOptnChain(c.C_V_MAPPED_BSE_CASH)).toBe(12)
    expect(trading.getViewAllowedOptnChain(c.C_V_MAPPED_NSX_DERIVATIVES)).toBe(1)
    // An empty mask becomes 0, which is replaced by -1, every segment.
    g.User.viewAllowed = ''
    expect(trading.getViewAllowedOptnChain(c.C_V_MAPPED_NSX_DERIVATIVES)).toBe(-1)
  })
})

describe('names', () => {
  test.each([
    [c.C_V_NSE_DERIVATIVES, 'NSE', 'nse'],
    [c.C_V_NSX_DERIVATIVES, 'NSECDS', 'nse'],
    [c.C_V_BSECOMM_DERIVATIVES, 'BSE COMM', 'bse comm'],
    [c.C_V_MSX_CASH, 'MSX', 'ncdex'],
    [c.C_V_ICEX_DERIVATIVES, '', 'nse'],
    [c.C_V_COMBINED_FNO, 'FNO Combined', 'nse'],
    [-1, '', 'nse'],
  ])('segment %i is shown as "%s" in the colour %s', (id, text, colour) => {
    expect([trading.getExchangeName(id), trading.getExchangeColor(id)]).toEqual([text, colour])
  })

  // Two functions name segments for the gateway, and both must lead back to the same id. Segments
  // with an empty name are skipped, and the leftovers are collected so that a failure lists them
  // all.
  test('the gateway finds every segment again under the name that it gets', () => {
    const names = segments.flatMap(({ id }) => [
      { id, name: trading.getApiExchangeName(id) },
      { id, name: CommonMethods.getExchangeName(id) },
    ])
    const lost = names.filter(({ id, name }) => name && trading.getMktSegFromApiExchangeName(name) !== id)
    expect(lost).toEqual([])
    // Names are matched by exact case here, whereas `GetSegmentId` accepts any.
    expect(trading.getMktSegFromApiExchangeName('nse_eq')).toBe(-1)
  })

  test('all spellings of the constants for one segment are read back', () => {
    const spellings: [number, string[]][] = [
      [c.C_V_NSE_CASH, [c.C_S_NSE_EQ, c.C_S_NSE_EQ_API_NAME, c.C_S_NSE_EQT]],
      [c.C_V_NSE_DERIVATIVES, [c.C_S_NSE_DERV_API_NAME, c.C_S_NSE_DERV]],
      [c.C_V_BSE_CASH, [c.C_S_BSE_EQ, c.C_S_BSE_EQ_API_NAME, c.C_S_BSE_EQT]],
      [c.C_V_BSE_DERIVATIVES, [c.C_S_BSE_DERV_API_NAME, c.C_S_BSE_DERV]],
      [c.C_V_MCX_DERIVATIVES, [c.C_S_MCX_FUTURES_API_NAME, c.C_S_MCX_DERV]],
      [c.C_V_NCDEX_DERIVATIVES, [c.C_S_NCDEX_FUTURES_API_NAME, c.C_S_NCDEX_DERV]],
      [c.C_V_NSX_DERIVATIVES, [c.C_S_NSE_CUR_API_NAME, c.C_S_NSX_DERV, c.C_S_NSX_FUTURES_DESC]],
      [c.C_V_BSECDX_DERIVATIVES, [c.C_S_BSE_CUR_API_NAME, c.C_S_BSECDX_DERV, c.C_S_BSECDX_FUTURES_DESC]],
      [c.C_V_NSECOMM_DERIVATIVES, [c.C_S_NSE_COMM]],
      [c.C_V_BSECOMM_DERIVATIVES, [c.C_S_BSE_COMM]],
      [c.C_V_ICEX_DERIVATIVES, [c.C_S_ICEX_DERV]],
      [c.C_V_MSX_FAO, [c.C_S_MCXSX_DERV, c.C_S_MCXSX_FAO_DESC]],
      [c.C_V_OFS_IPO_BONDS, [c.C_S_NSE_OTS]],
      [c.C_V_MUTUAL_FUND, [c.C_S_MUTUAL_FUND]],
      [c.C_V_COMBINED_CDS, [c.C_S_COMBINED_CDS]],
    ]
    // The names stand on both sides of the comparison so that a failure shows which spellings were
    // tried.
    for (const [id, names] of spellings)
      expect([names, names.map(trading.getMktSegFromApiExchangeName)]).toEqual([names, names.map(() => id)])
  })
})

describe('permissions', () => {
  test('gateway names to a mask and back', () => {
    // Bits are combined with OR, so the repeated NSE_EQ does no harm: 1 | 8 | 1 | 0 is 9, where a
    // sum would give 10.
    const mask = trading.getApiExchangeMktSegment(['NSE_EQ', 'BSE_EQ', 'NSE_EQ', 'elsewhere'])
    expect(mask).toBe(9)
    expect(trading.getAllowedSegmentList(mask)).toEqual(['1', '3'])
    expect(trading.getAllowedSegmentList('')).toEqual([])
  })

  test('what a guest may see is the broker’s list, what a client may see comes with the login', () => {
    // A function, since user and settings change between the checks and must be read afresh.
    const maySee = () => [trading.getAllowedEquityExchange(), trading.getAllowedDerivativeExchange()]
    g.User.bcastExchangeAllowed = 'NSE_FO,MCX_FO'
    expect(maySee()).toEqual([false, true])
    g.User.isGuestUser = true
    // The login's list is still set but no longer counts for a guest, and the emptied
    // configuration allows nothing.
    expect(maySee()).toEqual([false, false])
    // Guests are allowed by segment id, not by gateway name: "3" is BSE cash, so shares open up
    // and derivatives stay closed.
    g.dConfigMaster.Add(clsAppConfigConstants.APP_GUEST_EXCHANGE_ALLOWED, '["3"]')
    expect(maySee()).toEqual([true, false])
  })
})

// MSX deals in both currencies and shares, so there the instrument decides the group. Padded
// instruments, "BSECOMM" without its space and an empty exchange must be understood too.
test.each([
  ['NSE', 'EQUITIES', 'Equity'],
  ['BSE', ' OPTSTK ', 'Equity FAO'],
  ['NSECDS', 'OPTCUR', 'Currency'],
  ['MCX', 'OPTFUT', 'Commodity'],
  ['NSE COMM', 'FUTCOM', 'Commodity'],
  ['BSECOMM', 'FUTCOM', 'Commodity'],
  ['', 'FUTCOM', 'Commodity'],
  ['MSX', 'FUTCUR', 'Currency'],
  ['MSX', 'FUTSTK', 'Equity FAO'],
  ['FNO Combined', 'FUTIDX', 'Derv Combined'],
])('a position of %s in %s belongs to %s', (exchange, instrument, group) => {
  expect(trading.getGroupedSegement(exchange, instrument)).toBe(group)
})

test('a combined row needs both its segment and its group', () => {
  // The segment may come as a text, as it does here.
  expect(trading.checkIsCombined(`${c.C_V_COMBINED_FNO}`, c.C_S_CONST_COMBINED_DERV)).toBe(true)
  expect(trading.checkIsCombined(c.C_V_COMBINED_FNO, c.C_S_CONST_COMBINED_EQ)).toBe(false)
})
