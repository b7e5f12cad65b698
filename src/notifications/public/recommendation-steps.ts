import { convertXmlToJson, type RecoChild } from '@/services/events/recommendation-xml'

export type Advice = 'Buy' | 'Sell' | 'Trade'

/** One step of a recommendation: the call itself, or what the broker has said since. */
export interface RecoStep {
  id: string
  /** The number of the recommended order cart, "" for a single scrip. */
  cartId: string
  /** What its button says; none when the step asks for no order. */
  advice?: Advice
  /** "Buy @ 2950.00", or what has become of an earlier call. */
  headline: string
  /** "Target @ 3100" and "Stoploss @ 2890.5"; "" for none. */
  target: string
  stopLoss: string
  /** The whole step in words: "Buy RELIANCE @ 2950.00". For a cart, its name. */
  words: string
  /** Prices as they were sent, "" for none. */
  entryPrice: string
  targetPrice: string
  stopLossPrice: string
  reportUrl: string
  /** As it was sent. */
  enteredTime: string
}

const advices: Record<string, Advice> = { 1: 'Buy', 2: 'Sell', 3: 'Trade' }
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** A number in its group that contains "1D" belongs to an order cart. */
const cartIdOf = ({ sRecoGroup = '' }: RecoChild) => (sRecoGroup.includes('1D') ? sRecoGroup : '')

function headlineOf(step: RecoChild, advice?: Advice) {
  const price = textOf(step.EnteredPrice)
  const words = textOf(step.sFormattedReco)
  // What has become of a call doesn't name the price at which its button opens the ticket; the words do.
  if (step.showRecoText) return [step.subTypes, words].filter(Boolean).join(' · ')
  if (advice === 'Trade' || !advice) return words
  return ['0', '0.00', ''].includes(price) ? `${advice} @ Mkt` : `${advice} @\u00a0${price}`
}

function stepOf(step: RecoChild): RecoStep {
  const advice = advices[step.nBuySell ?? '']
  const hasPrices = !step.showRecoText && (advice === 'Buy' || advice === 'Sell')
  const leg = (name: string, price: number | 'ND') =>
    hasPrices && price !== 'ND' ? `${name} @\u00a0${price}` : ''
  return {
    id: step.sRecoId ?? '',
    cartId: cartIdOf(step),
    advice,
    headline: headlineOf(step, advice),
    target: leg('Target', step.targetPrice),
    stopLoss: leg('Stoploss', step.SLprice),
    words: textOf(step.sFormattedReco),
    entryPrice: textOf(step.EnteredPrice),
    targetPrice: textOf(step.SQPrice),
    stopLossPrice: textOf(step.SLPrice),
    reportUrl: textOf(step.sURL),
    enteredTime: textOf(step.dEnteredTime),
  }
}

/** What the broker has said of a recommendation, in the gateway's order. */
export const recommendationSteps = (sRecoDetails?: string) => convertXmlToJson(sRecoDetails).map(stepOf)
