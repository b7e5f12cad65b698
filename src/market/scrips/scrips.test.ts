/*
 * Checks the texts that accompany an instrument, all reached through `clsTradingMethod`: what
 * follows a symbol, the details of shares and contracts, and the words for statuses and alerts.
 * Most cases compare exact strings, so leading, doubled and trailing spaces are part of the
 * contract. Only the store test replaces collaborators, with a fake `getScrips` and a spy on
 * `faults.report`.
 */
import { describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import type { ScripMasterRow } from '@/core/records'
import { faults } from '@/core/screen/guard'
import { clsTradingMethod as trading } from '..'

// Fillers such as "NA", "XX", "-1" and "0.00" must vanish. The option type is joined even when
// empty, hence the trailing space: "", "25 JAN 2024", "FUT", "" gives " 25 JAN 2024 FUT ". The
// commodity row passes its segment as text, and keeps FUTCOM whole instead of cutting it to three
// letters.
test.each([
  ['a share', ['0', 'EQUITIES', 'XX', '0.00', c.C_V_NSE_CASH], ' '],
  ['a share of the order book', ['NA', 'EQ', 'NA', 'NA', c.C_V_NSE_CASH], ' '],
  ['a stock future', ['25JAN2024', 'FUTSTK', 'XX', '-1', c.C_V_NSE_DERIVATIVES], ' 25 JAN 2024 FUT '],
  ['an index option', ['25JAN2024', 'OPTIDX', 'CE', '21500', c.C_V_NSE_DERIVATIVES], ' 25 JAN 2024 21500 CE'],
  [
    'a commodity on NSE',
    ['25JAN2024', 'FUTCOM', '', '', `${c.C_V_NSECOMM_DERIVATIVES}`],
    ' 25 JAN 2024 FUTCOM ',
  ],
] as const)('what follows the symbol of %s', (_, [expiry, instrument, option, strike, segment], text) => {
  expect(trading.formatScripDesc(expiry, instrument, option, strike, segment)).toBe(text)
})

// The digits are markers that show which argument lands where. The same FUTIVX ends after "3" on
// NSE but goes on with "4 5" on BSE. Segment "null" gives an empty text, 999 gives undefined.
test.each([
  [c.C_V_NSE_CASH, 'EQUITIES', 'S EQUITIES 6 1 2'],
  [c.C_V_NSE_DERIVATIVES, 'FUTIVX', 'S FUTIVX 1 3'],
  [c.C_V_BSE_DERIVATIVES, 'FUTIVX', 'S FUTIVX 1 3 4 5'],
  [c.C_V_MCX_DERIVATIVES, 'OPTFUT', 'S OPTFUT 1 3 4 5'],
  [c.C_V_MCX_DERIVATIVES, 'AUCBI ', 'S AUCBI  1 '],
  [c.C_V_NMCE_DERIVATIVES, 'OPTCOM', 'S OPTCOM 1 3'],
  ['null', 'EQUITIES', ''],
  [999, 'EQUITIES', undefined],
])('description in segment %s of %s', (segment, instrument, text) => {
  expect(trading.getScripDesc(segment, 'S', instrument, '1', '2', '3', '4', '5', '6')).toBe(text)
})

describe('details', () => {
  // Numbers come both as texts and as numbers, and the blank in " 5" checks that codes are trimmed
  // before they are compared.
  const record = {
    sSecurityDesc: 'Reliance Industries',
    nPriceTick: '5',
    nIssuedCapital: '67657400000',
    nFaceValue: '1000',
    nFreezePercent: '2000',
    SPOS: '12',
    SPOSTYPE: '0',
    nPriceQuotFactor: ' 5',
    nBookClosureStartDate: '0',
    nBookClosureEndDate: '86400',
    nExDate: 86400,
    sRemarks: 'Dividend',
  }

  test('of a share', () => {
    // Each call gets a copy, because `getSecurityInfo` writes its results into the record it is
    // given.
    const shown = trading.getSecurityInfo({ ...record }, c.C_V_NSE_CASH)
    // SPOS is "No" although its own code is 12, since SPOSTYPE must be 12 as well; CallAuction is
    // "YES" through the factor 5 alone.
    expect(shown).toMatchObject({
      SecurityName: 'Reliance Industries',
      PriceTick: '0.05',
      IssuedCapital: '67,65,74,00,000.00',
      FaceValue: '10.00',
      QtyFreeze: '20.00%',
      SPOS: 'No',
      CallAuction: 'YES',
      StartDate: 'NA',
      EndDate: '02JAN1980',
      ExDate: '02JAN1980',
      Purpose: 'Dividend',
    })
    expect(trading.getSecurityInfo({ ...record }, c.C_V_MSX_CASH).Purpose).toBe('')
    // NSEL blanks the book closure dates but keeps the ex-date.
    expect(trading.getSecurityInfo({ ...record }, c.C_V_NSEL_DERIVATIVES)).toMatchObject({
      EndDate: '',
      ExDate: '02JAN1980',
    })
  })

  test('of a contract, also when the gateway tells nothing', () => {
    const contract = {
      sSymbol: 'USDINR',
      nPriceTick: 25000,
      nExpiryDate: 86400,
      nMarginMultiplier: 250,
      sSettlementType: 'Cash',
    }
    // In this currency segment a tick of 25000 reads 0.0025, not the 250.00 that a division by 100
    // would give. A missing tender date is "", not "NA".
    expect(trading.getContractInfo(contract, undefined, c.C_V_NSX_DERIVATIVES)).toMatchObject({
      PriceTick: '0.0025',
      Maturity: '02JAN1980',
      Margin: '2.50%',
      TenderStartDate: '',
      SettlementType: 'Cash',
      showSettlementType: true,
    })
    expect(trading.getContractInfo(undefined, undefined, c.C_V_NSX_DERIVATIVES).showSettlementType).toBe(
      false,
    )
  })
})

test('instruments come from the store; its failure is told in words', async () => {
  const report = vi.spyOn(faults, 'report').mockImplementation(() => {})
  const row = { nToken: '2885' } as ScripMasterRow
  const request = { scrips: [{ mkt: 'NSE_EQ', token: '2885' }] }
  // The answers are used up in order: the first call succeeds, the second fails.
  const getScrips = vi.fn().mockResolvedValueOnce([row]).mockRejectedValueOnce(new Error('database closed'))
  await expect(trading.getScripInfoElasticSearch(request, null, { getScrips })).resolves.toEqual({
    status: true,
    result: [row],
  })
  expect(getScrips).toHaveBeenCalledWith('getScripbytokenandMktSegId', { ...request, reqbody: request })
  // What is thrown is a plain string, not an Error, so it is compared with `toBe`.
  await expect(trading.getScripInfoElasticSearch(request, null, { getScrips })).rejects.toBe(
    'Unable to fetch data.',
  )
  expect(report).toHaveBeenCalledOnce()
})

test('colours and words for statuses and alerts', () => {
  expect(trading.getIpoStatusCSS('confirmed')).toEqual(['background-positive-contrast', 'color-positive'])
  // An unknown status takes the look of ONGOING, but a missing one has no classes at all.
  expect(trading.getIpoStatusCSS('new here')).toEqual(trading.getIpoStatusCSS('ONGOING'))
  expect(trading.getIpoStatusCSS(undefined)).toBeUndefined()
  expect(trading.getAlertType(' bidprice ')).toBe('Bid Price')
  expect(trading.getAlertType('USE_VALUE', '100.50')).toBe('100.50')
})
