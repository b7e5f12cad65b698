import { CommonMethods } from '@/core/common'
import type { clsScripDetail } from '@/core/records'
import type { RecommendationRow } from '@/services'
import { convertXmlToJson, type RecoChild } from '@/services/events/recommendation-xml'
import { isOver } from '@/services/events/recommendations'
import { keyOfRow } from '@/services/scrips'

export type Advice = 'Buy' | 'Sell' | 'Trade'

/** One step of a recommendation: the call itself, or what the broker has said since. */
export interface RecoStep {
  id: string
  /** The number of the recommended order cart, "" for a single scrip. */
  cartId: string
  /** What its button says; none when the step asks for no order. */
  advice?: Advice
  /** "Buy @ 2,950.00", or what has become of an earlier call. */
  headline: string
  /** "Target @ 3,100.00" */
  target: string
  stopLoss: string
  /** Prices as they were sent, "" for none. */
  entryPrice: string
  targetPrice: string
  stopLossPrice: string
  reportUrl: string
  /** "09:15:03 AM, 27 Jun `25" */
  createdOn: string
}

/** A recommendation as the hub shows it. The record that it was made from is left as it came. */
export interface Recommendation {
  id: string
  /** None for an order cart. */
  scrip?: clsScripDetail
  /** The scrip's symbol, or the cart's name. */
  name: string
  /** By mapped segment id, "_" and token. */
  key: string
  transactionType: string
  tag: string
  /** Its last day is past. */
  isOver: boolean
  /** "27 Jun 2025" */
  date: string
  expiry: string
  /** The latest first. */
  steps: RecoStep[]
}

const advices: Record<string, Advice> = { 1: 'Buy', 2: 'Sell', 3: 'Trade' }
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** A number in its group that contains "1D" belongs to an order cart. */
const cartIdOf = ({ sRecoGroup = '' }: RecoChild) => (sRecoGroup.includes('1D') ? sRecoGroup : '')

function headlineOf(step: RecoChild, advice?: Advice) {
  const price = textOf(step.EnteredPrice)
  const said = [
    step.buyExit === '0' && textOf(step.sFormattedReco),
    step.showRecoText && step.subTypes,
  ].filter(Boolean)
  if (said.length || step.buyExit === '0') return said.join(' · ')
  if (advice === 'Trade' || !advice) return textOf(step.sFormattedReco)
  return ['0', '0.00', ''].includes(price) ? `${advice} @ Mkt` : `${advice} @\u00a0${price}`
}

function stepOf(step: RecoChild): RecoStep {
  const advice = advices[step.nBuySell ?? '']
  const hasPrices = !step.showRecoText && step.buyExit !== '0' && advice !== 'Trade'
  const leg = (name: string, price: unknown) =>
    hasPrices && textOf(price) ? `${name} @\u00a0${textOf(price)}` : ''
  return {
    id: step.sRecoId ?? '',
    cartId: cartIdOf(step),
    advice,
    headline: headlineOf(step, advice),
    target: leg('Target', step.SQPrice),
    stopLoss: leg('Stoploss', step.SLPrice),
    entryPrice: textOf(step.EnteredPrice),
    targetPrice: textOf(step.SQPrice),
    stopLossPrice: textOf(step.SLPrice),
    reportUrl: textOf(step.sURL),
    createdOn: CommonMethods.getOrderDateTime(textOf(step.dEnteredTime)),
  }
}

const dayText = (day = '') => day.replaceAll('-', ' ')

/** Returns undefined for a scrip that cannot be traded any more. */
export function recommendationOf(row: RecommendationRow, scrip?: clsScripDetail): Recommendation | undefined {
  const steps = convertXmlToJson(row.sRecoDetails)
  const isCart = steps[0] !== undefined && cartIdOf(steps[0]) !== ''
  if (!scrip && !isCart) return undefined
  return {
    id: String(row.sRecoId),
    scrip: isCart ? undefined : scrip,
    name: isCart ? (steps[0]!.sFormattedReco ?? '') : scrip!.symbol,
    key: keyOfRow(row),
    transactionType: row.transaction_type ?? '',
    tag: row.sRecoTag ?? '',
    isOver: isOver(row),
    date: dayText(row.dRecoDate),
    expiry: dayText(row.dExpiryDate),
    steps: steps.map(stepOf),
  }
}
