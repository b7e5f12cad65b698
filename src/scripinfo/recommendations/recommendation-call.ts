import type { RecommendationRow } from '@/services/records'
import { convertXmlToJson, type RecoChild } from '@/services/events/recommendation-xml'

/** One step of a call: the call itself, or what the broker has said since. */
export interface RecoStep {
  id: string
  /** None when the step asks for no order. */
  side?: 'Buy' | 'Sell'
  /** "Buy @ 2950.00" */
  line: string
  /** "Target @ 3100" and "Stoploss @ 2890"; each may be missing. */
  legs: string[]
  /** The whole step in words. */
  text: string
  time: string
  /** Prices as they were sent, "" for none. */
  entry: string
  target: string
  stopLoss: string
}

/** The latest step comes first. */
export interface RecoCall {
  id: string
  steps: RecoStep[]
}

const sides: Record<string, RecoStep['side']> = { 1: 'Buy', 2: 'Sell' }
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
export const isAtMarket = (price: string) => ['', '0', '0.00'].includes(price)

function stepOf(child: RecoChild): RecoStep {
  const side = sides[textOf(child.nBuySell)]
  const entry = textOf(child.EnteredPrice)
  const text = textOf(child.sFormattedReco)
  const hasPrices = side && !child.showRecoText
  const { targetPrice, SLprice } = child
  return {
    id: child.sRecoId ?? '',
    side,
    line: hasPrices
      ? `${side} @\u00a0${isAtMarket(entry) ? 'Mkt' : entry}`
      : (child.showRecoText && child.subTypes) || text,
    legs: hasPrices
      ? [
          targetPrice === 'ND' ? '' : `Target @\u00a0${targetPrice}`,
          SLprice === 'ND' ? '' : `Stoploss @\u00a0${SLprice}`,
        ].filter(Boolean)
      : [],
    text,
    time: textOf(child.dEnteredTime),
    entry,
    target: textOf(child.SQPrice),
    stopLoss: textOf(child.SLPrice),
  }
}

export const callOf = ({ sRecoId, sRecoDetails }: RecommendationRow): RecoCall => ({
  id: String(sRecoId),
  steps: convertXmlToJson(sRecoDetails).map(stepOf),
})
