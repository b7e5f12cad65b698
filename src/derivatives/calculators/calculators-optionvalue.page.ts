/*
 * Collects the terms of an option, checks them and shows theoretical prices and greeks for both
 * the call and the put. A pick fills the symbol, spot price, expiry and strikes, and the remaining
 * terms are typed. showcalculate runs the Black-Scholes calculation first and then, if the tree is
 * selected and holds, replaces just the two prices. The greeks therefore come from Black-Scholes
 * under either method.
 */
import { AlertService } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { strikeOf } from '@/scrips/public/scrip-names'
import { go } from '@/ui/stack'
import { optionValueCalculator } from '../calculators.routes'
import { ContractDays, type PickedContract } from './contract-days'
import { firstProblem, isOutside, numberOf } from './limits'
import { actualCalculation, fn_ActualBinomialCalculation, type OptionValues } from './option-pricing'

/** Prices a European call and put, by the Black-Scholes model or by a binomial tree. */
export class CalculatorsOptionvaluePage extends Screen {
  sSymbol = ''
  spotprice = ''
  strikeprice = ''
  interestrate: string | number = ''
  volatility = ''
  dividend = ''
  readonly contract = new ContractDays()
  selectedmode: 'CRRBM' | 'BASPM' = 'BASPM'
  callputmode: 'CALL' | 'PUT' = 'CALL'

  /**
   * Strikes found among the picked contract's sisters, without duplicates and in search order.
   * When it is empty, validation applies the range for a typed strike.
   */
  strikeOriginalList: string[] = []
  popupStrikePrice = false
  popupMarketvalue = false
  values?: OptionValues
  /** The Black-Scholes price of the chosen type, whatever the method. */
  MarketVal = ''

  onCreate() {
    AnalyticsService.setVisitedScreen('OPTION VALUE CALCULATOR', 'OPTION_VALUE_CALCULATOR')
  }

  onWillEnter() {
    const picked = optionValueCalculator.take()
    if (picked) this.takeOver(picked)
  }

  showLookUp() {
    go('calculator-lookup', { kind: 'OPTION' })
  }

  takeOver(picked: PickedContract) {
    this.clearFields()
    this.sSymbol = picked.row.sSymbol
    this.spotprice = picked.price
    this.contract.take(picked)
    const strikes = picked.sisters.map(strikeOf).filter(Boolean)
    this.strikeOriginalList = [...new Set(strikes)]
    // A pick without a strike of its own falls back to the first one listed, or to an empty field
    // when there is none.
    this.strikeprice = strikeOf(picked.row) || (this.strikeOriginalList[0] ?? '')
  }

  clearFields() {
    this.contract.clear()
    this.sSymbol = this.spotprice = this.strikeprice = ''
    this.interestrate = this.volatility = this.dividend = ''
    this.strikeOriginalList = []
    this.selectedmode = 'CRRBM'
    this.callputmode = 'CALL'
    this.popupStrikePrice = this.popupMarketvalue = false
    this.values = undefined
    this.MarketVal = ''
  }

  get disableOption() {
    const inputs = [this.spotprice, this.volatility, this.strikeprice, this.dividend, this.interestrate]
    return !this.sSymbol || inputs.some((input) => String(input) === '') || !this.contract.isComplete
  }

  validateOptionValues() {
    const days = numberOf(this.contract.difference)
    const [strike, spot] = [numberOf(this.strikeprice), numberOf(this.spotprice)]
    const [rate, volatility] = [numberOf(this.interestrate), numberOf(this.volatility)]
    const dividend = numberOf(this.dividend)
    // With listed strikes only an empty, zero or unreadable strike is refused; the range from
    // 0.0001 to 99999.9999 applies when none are listed.
    const isListed = this.strikeOriginalList.length > 0
    // The first failing check supplies the message. An empty spot price parses to NaN and stops at
    // the validity check, since NaN is never outside a range. An interest rate of 0 is refused, as
    // the least is 0.01, whereas a dividend yield of 0 passes.
    return firstProblem([
      ['Contract Days is not valid', !days],
      ['Please enter Days Until Expiration between 0 and 1800', isOutside(days, 0, 1800)],
      ['Strike Price is not valid', isListed && !strike],
      ['Please Enter Valid Strike Price', !strike],
      [
        'Please enter Strike Price between 0.0001 and 99999.9999',
        !isListed && isOutside(strike, 0.0001, 99999.9999),
      ],
      ['Please Enter Valid Spot Price', !spot],
      ['Please enter Spot Price between 0.0001 and 99999.9999', isOutside(spot, 0.0001, 99999.9999)],
      ['Please Enter Valid Interest Rate', Number.isNaN(rate)],
      ['Please enter Interest Rate between 0.01 and 99.99', isOutside(rate, 0.01, 99.99)],
      ['Please Enter Valid Volatility', Number.isNaN(volatility)],
      ['Please enter Volatility between 0.01 and 999.99', isOutside(volatility, 0.01, 999.99)],
      ['Please enter Dividend Yield between 0 and 999.99', isOutside(dividend, 0, 999.99)],
      ['Please Enter Valid Dividend Yield', Number.isNaN(dividend)],
      [
        'Enter Proper Expiry in Contract Days',
        this.contract.originalList.length > 0 && !this.contract.chosen,
      ],
    ])
  }

  async showcalculate() {
    this.contract.popupContractDays = false
    const problem = this.validateOptionValues()
    if (problem) return AlertService.showAlert(problem)
    const option = {
      spot: numberOf(this.spotprice),
      strike: numberOf(this.strikeprice),
      rate: numberOf(this.interestrate),
      volatility: numberOf(this.volatility),
      dividend: numberOf(this.dividend),
      days: Math.trunc(numberOf(this.contract.difference)),
    }
    const values = actualCalculation(option)
    // Read before the tree overwrites Theoretical, or the Black-Scholes price would be lost. For a
    // spot of 110, strike 100, rate 10, volatility 20, no dividend and 365 days, this keeps
    // 21.2488 for a call while the tree shows 21.2501.
    this.MarketVal = (this.callputmode === 'CALL' ? values.call : values.put).Theoretical
    // Typed days such as 0.5 pass the checks but are cut to 0, where the tree has no steps; the
    // value at expiry then stands. The tree also returns undefined when its up chance falls
    // outside 0 to 1, and the Black-Scholes prices stay.
    const tree = this.selectedmode === 'CRRBM' && option.days > 0 && fn_ActualBinomialCalculation(option)
    if (tree) {
      values.call.Theoretical = tree.call
      values.put.Theoretical = tree.put
    }
    this.values = values
    this.popupMarketvalue = true
  }

  onBack() {
    if (!this.contract.popupContractDays) return false
    // The open list of expiries takes the back action for itself; true is returned only when it
    // was closed here.
    this.contract.popupContractDays = false
    return true
  }
}
