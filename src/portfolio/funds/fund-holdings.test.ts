// @vitest-environment happy-dom
import '../testing/portfolio-page'
import { describe, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { getDisplayNextTransactiontDate, getMandateDate } from '@/mutualfunds/public/scheme-dates'
import type { MFHoldingRow } from '@/services'
import { deferred, gateway, open, page, success } from '../testing/portfolio-page'
import { folioOf } from './fund-holdings'

describe('mutual funds', () => {
  const fund = (scheme_code: string, more: Partial<MFHoldingRow> = {}) =>
    ({ scheme_code, amc_code: 'COAST', scheme_type: 'EQUITY', option_code: 'G', ...more }) as MFHoldingRow
  async function showFunds(rows: MFHoldingRow[], totals: unknown[] = [{ market_value: '1000.50' }]) {
    gateway('getSchemeHolding').mockResolvedValue(
      success({ SchemeWiseHolding: rows, SchemeWiseHoldingTotal: totals }),
    )
    await open()
    await page.holdingSegmentChanged('MF')
  }

  test.each([
    ['funds without totals are shown, and their sums are unknown', [fund('A')], 1, undefined],
    ['without funds the sums are 0', [], 0, 0],
  ])('%s', async (_, rows, count, currentValue) => {
    await showFunds(rows, [])
    expect([page.funds.portfolioData.length, page.totals.currentValue]).toEqual([count, currentValue])
  })

  test('filters combine, offer the whole list and end on the Positions tab', async () => {
    await showFunds([
      fund('A'),
      fund('B', { option_code: 'D' }),
      fund('C', { amc_code: 'DECCAN', option_code: 'D' }),
    ])
    const { funds } = page
    funds.setPortfolioFilter('planFilter', 'IDCW')
    funds.setPortfolioFilter('amcFilter', 'COAST')
    expect(funds.filterMFPortfolioData.map((row) => row.scheme_code)).toEqual(['B'])
    expect(funds.chips[0]!.text).toBe('AMC : Coast')
    expect(funds.filterOptions[0]!.values).toEqual(['COAST', 'DECCAN'])
    await page.segmentChanged('Positions')
    expect([page.isEquity, funds.chips]).toEqual([true, []])
  })

  test('a mandate never shows under the next fund, however late it comes', async () => {
    await showFunds([fund('A', { mandate_id: 5 }), fund('B')])
    const [withMandate, without] = page.funds.portfolioData
    gateway('getMFMandateReport').mockResolvedValue(success([{ amount: '5000', utilized_amount: 1500 }]))
    await page.fundSheet.viewInstrumentsDetails(withMandate!)
    expect(page.fundSheet.availableLimit).toBe(3500)
    await Promise.all([withMandate!, without!].map(page.fundSheet.viewInstrumentsDetails))
    expect(page.fundSheet.mandateDetails).toBeUndefined()
  })

  test("the order entry gets the tapped folio, and the free units of all the scheme's folios", async () => {
    const units = {
      actual_units: 0,
      total_unit: 12.5,
      demat_blocked_units: 2.5,
      physical_blocked_units: 0.5,
      nav: 10,
    }
    await showFunds([
      fund('A', { ...units, transaction_mode: 'D', client_account_no: '1' }),
      fund('A', { ...units, transaction_mode: 'P', client_account_no: '2' }),
      fund('B'),
    ])
    gateway('getSchemeMaster').mockResolvedValue(success([{ scheme_code: 'A' }]))
    expect(page.funds.portfolioData.map(folioOf)).toEqual(['', 'Folio 2', ''])
    const row = page.funds.portfolioData[1]!
    await page.fundSheet.viewInstrumentsDetails(row)
    await page.fundSheet.navigateMFOrderEntry(row, 'redeem')
    expect(page.fundSheet.scripdata).toMatchObject({
      orderType: 'redeem',
      transaction_mode: 'P',
      client_account_no: '2',
      portfolio: [
        { actual_order_units: '10.0000', actual_order_amount: '100.0000' },
        { actual_order_units: '12.0000' },
      ],
    })
  })

  test('a fund whose scheme gets no answer holds up no other one, nor opens its order later', async () => {
    await showFunds([fund('A'), fund('B')])
    const { fundSheet, funds } = page
    const { promise, resolve } = deferred()
    gateway('getSchemeMaster')
      .mockReturnValueOnce(promise)
      .mockResolvedValue(success([{ scheme_code: 'B' }]))
    for (const row of funds.portfolioData) {
      await fundSheet.viewInstrumentsDetails(row)
      expect(fundSheet.showLoader).toBe(false)
      void fundSheet.navigateMFOrderEntry(row, 'lumpsum')
      fundSheet.showInstrumentDetailsPopup = row.scheme_code === 'B'
      await vi.advanceTimersByTimeAsync(0)
    }
    resolve(success([{ scheme_code: 'A' }]))
    await vi.advanceTimersByTimeAsync(0)
    expect(fundSheet.scripdata?.scheme_code).toBe('B')
  })

  test('totals that come while the list is loading stay when it fails', async () => {
    g.mfAllowed = true
    const summary = deferred()
    const list = deferred()
    gateway('getPortfolioSummary').mockReturnValue(summary.promise)
    gateway('getSchemeHolding').mockReturnValue(list.promise)
    await open()
    void page.holdingSegmentChanged('MF')
    await vi.advanceTimersByTimeAsync(0)
    summary.resolve(success({ OverallSummary: { market_value: 5 } }))
    await vi.advanceTimersByTimeAsync(0)
    list.resolve({ status: 'error' })
    await vi.advanceTimersByTimeAsync(0)
    expect(page.totals.currentValue).toBe(5)
  })

  test('the list does not wait for totals that stay away, and keeps its own when they come', async () => {
    g.mfAllowed = true
    const { promise, resolve } = deferred()
    gateway('getPortfolioSummary').mockReturnValue(promise)
    void showFunds([fund('A')])
    await vi.advanceTimersByTimeAsync(100)
    expect(page.funds.portfolioData.length).toBe(1)
    const { totals } = page
    resolve(success({ OverallSummary: { market_value: 5 } }))
    await vi.advanceTimersByTimeAsync(100)
    expect(page.totals).toEqual(totals)
  })

  test.each([
    ['2025-03-21', 'M', '21st of every month'],
    ['2025-03-22', 'Q', '22nd of every quarter month'],
    ['2025-03-11', 'Y', '11th of every year'],
    ['2025-03-11', 'W', 'Weekly'],
    ['2025-03-11', 'D', 'Everyday'],
  ])('a plan next due on %s with frequency %s runs "%s"', (date, frequency, text) => {
    expect(getDisplayNextTransactiontDate(date, frequency)).toBe(text)
  })

  test('a mandate of January has month 01', () => expect(getMandateDate('2024-01-05')).toBe('05/01/2024'))
})
