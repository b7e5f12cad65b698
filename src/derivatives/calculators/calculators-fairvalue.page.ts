/*
 * Works out what a future should cost from a picked contract and typed inputs, and can then open a
 * buy order for that future. A pick fills the symbol, price, exchange, expiry and days through
 * takeOver, while the interest rate and dividend start empty. calculateFairValue checks the form
 * and stores a result object with its own expiry and exchange. showPopUpOrderEntry does nothing
 * without that object, which it uses to find the matching database row; hideResult drops it, so a
 * new calculation is needed before an order.
 */
import { CommonMethods } from '@/core/common'
import { SqliteService, type ScripRow } from '@/core/database'
import { AlertService } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { clsTradingMethod } from '@/market'
import { openOrder } from '@/orderentry/public/open-order'
import { descriptionOf } from '@/scrips/public/scrip-names'
import { path } from '@/services/gateway'
import { go } from '@/ui/stack'
import { fairValueCalculator } from '../calculators.routes'
import { ContractDays, type PickedContract } from './contract-days'
import { firstProblem, isOutside, numberOf } from './limits'

/** What was calculated, with the contract that it is about. */
interface FairValue {
  fairValue: string
  scripexpiry: string
  scripprice: string
  exchange: string
  /** "25JAN2024" */
  oeExpiry: string
}

/** The fair value of a future: the price grown at the interest rate until expiry, less the dividend. */
export class CalculatorsFairvaluePage extends Screen {
  sSymbol = ''
  description = ''
  exchange = ''
  LTP = ''
  interestrate: string | number = ''
  /** In rupees, not in percent. */
  dividend = ''
  readonly contract = new ContractDays()
  result?: FairValue
  private readonly once = oneAtATime()

  onCreate() {
    AnalyticsService.setVisitedScreen('FAIR VALUE CALCULATOR', 'FAIR_VALUE_CALCULATOR')
  }

  onWillEnter() {
    const picked = fairValueCalculator.take()
    if (picked) this.takeOver(picked)
  }

  showLookUp() {
    go('calculator-lookup', { kind: 'FUTURE' })
  }

  takeOver(picked: PickedContract) {
    // Clearing has to come first, as it would wipe the new pick otherwise. It also drops the rate
    // and dividend that were typed for an earlier contract.
    this.clearFields()
    this.sSymbol = picked.row.sSymbol
    this.LTP = picked.price
    this.exchange = picked.row.sExchange
    this.description = descriptionOf(picked.row)
    this.contract.take(picked)
  }

  clearFields() {
    this.contract.clear()
    this.sSymbol = this.description = this.exchange = this.LTP = ''
    this.interestrate = this.dividend = ''
    this.result = undefined
  }

  get disableFair() {
    // Comparing the text with '' lets a rate held as the number 0 count as filled in.
    const inputs = [this.sSymbol, this.LTP, this.dividend, this.interestrate]
    return inputs.some((input) => String(input) === '') || !this.contract.isComplete
  }

  /** A shown result belongs to the inputs that it was calculated from. */
  hideResult() {
    this.result = undefined
    // The exchange follows the expiry that the field names; with a typed expiry that matches no
    // entry it stays as it was.
    if (this.contract.chosen) this.exchange = this.contract.chosen.Exchange
  }

  validateFairValues() {
    const [price, days] = [numberOf(this.LTP), numberOf(this.contract.difference)]
    const [rate, dividend] = [numberOf(this.interestrate), numberOf(this.dividend)]
    // The order decides which message is shown, since the first failing check wins. isOutside is
    // false for NaN, so a dividend of "abc" passes the range and is caught by the check after it.
    // Both 0 and NaN fail the plain tests of price and days.
    return firstProblem([
      ['Scrip Price is not valid', !price],
      ['Please enter Price between 0.0001 and 99999.9999', isOutside(price, 0.0001, 99999.9999)],
      ['Contract Days is not valid', !days],
      ['Please enter Contract Days between 0 and 9999', isOutside(days, 0, 9999)],
      ['Please enter Interest Rate', String(this.interestrate) === ''],
      ['Please enter Interest Rate between 0 and  99.99', isOutside(rate, 0, 99.99)],
      ['Please Enter Valid Interest Rate', Number.isNaN(rate)],
      ['Please enter Dividend', this.dividend === ''],
      ['Please enter Dividend between 0.00 and 999.99', isOutside(dividend, 0, 999.99)],
      ['Please Enter Valid Dividend', Number.isNaN(dividend)],
      [
        'Enter Proper Expiry in Contract Days',
        this.contract.originalList.length > 0 && !this.contract.chosen,
      ],
    ])
  }

  async calculateFairValue() {
    this.contract.popupContractDays = false
    // Dropped before the checks, so that refused inputs don't leave an earlier result on show.
    this.result = undefined
    const problem = this.validateFairValues()
    if (problem) return AlertService.showAlert(problem)
    const [price, days] = [numberOf(this.LTP), numberOf(this.contract.difference)]
    // Continuous compounding over a 365-day year: 7 percent for 30 days gives exp(0.07 * 30 /
    // 365), about 1.00577. A price of 2500 grows to 2514.425, and a dividend of 5 leaves 2509.425.
    const growth = Math.exp((numberOf(this.interestrate) / 100) * (days / 365))
    const value = price * growth - numberOf(this.dividend)
    this.result = {
      fairValue: clsTradingMethod.formatNumber(Number(value.toFixed(4)), 4),
      scripexpiry: this.contract.expiryDate,
      // Currencies have four decimals.
      scripprice: price.toFixed(/\.\d{3}/.test(this.LTP) ? 4 : 2),
      exchange: this.exchange,
      oeExpiry: this.contract.chosen?.Date ?? '',
    }
  }

  /** Buys the future that the result is about. */
  async showPopUpOrderEntry() {
    const { result } = this
    if (!result || checkGuestMode('order')) return
    await this.once(async () => {
      const future = await this.findFuture(result).catch(() => undefined)
      // Each calculation makes a new object, so comparing identity shows whether the result was
      // replaced or cleared during the lookup. In that case, or when the page is away, no ticket
      // opens and no message is given.
      if (this.result !== result || this.lifespan.isAway) return undefined
      if (!future) return 'Unable to open Order Entry'
      return openOrder('B', CommonMethods.getScripObject(future).scripDetail)
    })
  }

  /** Some symbols have futures on several exchanges: the card names one. */
  private async findFuture({ oeExpiry, exchange }: FairValue): Promise<ScripRow | undefined> {
    const rows = await SqliteService.getScrips('getScripFromInstrumentAndExchange', {
      sInstrumentName: 'FUT',
      nExpiryDate1: oeExpiry,
      sSymbol: this.sSymbol,
      urlpath: path`FUT/${oeExpiry}/${this.sSymbol}`,
    })
    // The rows are narrowed again here, because the lookup can return the same symbol and expiry
    // for another exchange or for a spread. No match gives undefined, which the caller turns into
    // its message.
    return rows.find(
      (row) =>
        row.sInstrumentName.startsWith('FUT') &&
        row.nExpiryDate1 === oeExpiry &&
        row.sExchange === exchange &&
        !row.nSpread,
    )
  }

  onBack() {
    if (!this.contract.popupContractDays) return false
    this.contract.popupContractDays = false
    return true
  }
}
