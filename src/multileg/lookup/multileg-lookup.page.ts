import type { ScripRow, ScripSearchHit } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Widget } from '@/core/screen'
import { legOfRow, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { quotesOf } from '@/feed'
import { dayAndMonth, fewestLegs, keyOfLeg, mostLegs } from '@/orderentry/public/legs/leg-facts'
import { strikeLabel } from '@/scrips/public/scrip-names'
import { feedKeyOf, keyOfRow } from '@/services/scrips'
import type { MultilegLookupInput, MultilegLookupResult } from '../public/open-lookup'
import type { ContractKind } from './contract-kinds'
import { derivativeSegments, Underlying } from './underlying'

/** "26 DEC 600 CE", "26 DEC FUT" */
export function legText({ legexpiryDate, legstrikePrice, legoptionType }: SpreadLegDetail) {
  const kind = legoptionType ? `${strikeLabel(legstrikePrice)} ${legoptionType}` : 'FUT'
  return `${dayAndMonth(legexpiryDate)} ${kind}`
}

/** The modal in which the user picks the further legs of a multileg order. */
export class MultilegLookupPage extends Widget<
  { scrip: MultilegLookupInput },
  { close: [result: MultilegLookupResult | undefined] }
> {
  readonly quotes = quotesOf(this, { fullLtp: true })
  readonly isSearch = !derivativeSegments.has(this.props.scrip.exchange)
  readonly underlying = new Underlying(this.props.scrip.symbol, this.props.scrip.exchange)
  arrList = this.props.scrip.legdetails.map((leg) => ({ ...leg }))
  scripdetails: ContractKind = 'FUT'

  async onCreate() {
    AnalyticsService.setVisitedScreen('MULTILEG LOOKUP', 'MULTILEG_LOOKUP')
    if (this.isSearch) return
    this.observe(
      () => this.quotedKeys,
      (keys) => this.quotes.want('touchline', keys),
    )
    await Promise.all([this.underlying.getEquLookupDetails(), this.underlying.getFutLookupDetails()])
  }

  /** The chain subscribes to its own rows. */
  private get quotedKeys() {
    const { key, futData = [] } = this.underlying
    return [...(key ? [key] : []), ...(this.scripdetails === 'FUT' ? futData.map(feedKeyOf) : [])]
  }

  async tabSelection(kind: ContractKind) {
    this.scripdetails = kind
    await this.underlying.retry()
  }

  toggleExchange(exchangeName: string) {
    this.underlying.selectedExchange = exchangeName
  }

  /** The live price of the underlying, once it is known. */
  get spot() {
    const { key } = this.underlying
    return key && this.quotes.tick(key)
  }

  get legKeys() {
    return this.arrList.map(keyOfLeg)
  }

  get isFull() {
    return this.arrList.length >= mostLegs
  }

  isLeg(row: ScripRow) {
    return this.legKeys.includes(keyOfRow(row))
  }

  /** Takes a contract as the last leg, or gives it up. `price` is an option's last price. */
  checkUncheck(row: ScripRow, price = '0.00') {
    if (this.isLeg(row)) this.removeLeg(keyOfRow(row))
    else if (!this.isFull)
      this.arrList.push(this.handedLegOf(row) ?? legOfRow(row, { legprice: price, selmarketlegPrice: price }))
  }

  /** A leg of the order that is taken out and put back keeps its side, its lots and its limit. */
  private handedLegOf(row: ScripRow) {
    const leg = this.props.scrip.legdetails.find((one) => keyOfLeg(one) === keyOfRow(row))
    return leg && { ...leg }
  }

  removeLeg(key: string) {
    this.arrList = this.arrList.filter((leg) => keyOfLeg(leg) !== key)
  }

  /** Closes with a search result or, without one, with the legs. */
  addScrip(hit?: ScripSearchHit) {
    if (hit && this.isLeg(hit._source))
      toastservice.showAtBottom('Scrip already selected, Kindly select another Scrip')
    else if (!hit && this.arrList.length < fewestLegs) toastservice.showAtBottom('Minimum 2 legs is required')
    else this.emit('close', hit ?? this.arrList.map((leg) => ({ ...leg })))
  }

  goBack() {
    this.emit('close', undefined)
  }
}
