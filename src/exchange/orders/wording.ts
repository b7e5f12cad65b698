import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import type { ScripInfo } from '@/services/records'
import { limitOf, triggerOf, type Exits, type OrderDraft } from './draft'
import { takesPrice, takesTrigger } from './order-types'
import { formatPrice } from './prices'
import { countsLots, lotsOf } from './quantity'
import { scripInfoOf } from './request'

const commodities: string[] = [c.C_S_NSE_COMM_DESC, c.C_S_BSE_COMM_DESC]
const contractsInUnits: number[] = [c.C_V_NSE_DERIVATIVES, c.C_V_BSE_DERIVATIVES, c.C_V_NCDEX_DERIVATIVES]

/** "RELIANCE", "NIFTY 26 JUN FUT", "NIFTY 26 JUN OPT 24000 CE" */
export function instrumentText(scrip: clsScripDetail) {
  const info = scripInfoOf(scrip)
  if (!commodities.includes(scrip.displayExchange)) return scripInfoText(info)
  return `${info.symbol} ${scrip.displayExpiryDate} ${scrip.displayInstrument}${optionText(info)}`
}

const optionText = ({ strike_price: strike, option_type: type }: ScripInfo) =>
  strike ? ` ${Number(strike)} ${type}` : ''

/** The same from a request. With the year: "NIFTY 26 JUN'25 FUT". */
export function scripInfoText(info: ScripInfo, withYear = false) {
  const { symbol, expiry_date: expiry } = info
  if (!expiry) return symbol
  const date = `${expiry.slice(0, 2)} ${expiry.slice(2, 5)}${withYear ? `'${expiry.slice(-2)}` : ''}`
  return `${symbol} ${date} ${info.strike_price ? `OPT${optionText(info)}` : 'FUT'}`
}

/** "10 share(s)", "3 Lot", and where orders count the units of a contract "2 Lot (150)". */
export function quantityText(scrip: clsScripDetail, quantity: number, withUnits = true) {
  if (countsLots(scrip)) return `${quantity} Lot`
  if (!contractsInUnits.includes(scrip.scripDet.MktSegId)) return `${quantity} share(s)`
  return `${lotsOf(scrip, quantity)} Lot${withUnits ? ` (${quantity})` : ''}`
}

/** What a modified order has traded already, or "". Its quantity is only what stays open, and comes on top of this. */
export function tradedText({ scrip, original }: OrderDraft) {
  return original?.tradedQuantity ? quantityText(scrip, original.tradedQuantity) : ''
}

export const draftPriceText = (draft: OrderDraft) =>
  takesPrice(draft.priceTab) ? formatPrice(draft.scrip, limitOf(draft)) : 'Market Price'

export const refusedText = 'Unable to place order, please try again later.'

/** The sentence that repeats an accepted order. */
export function resultSentence(draft: OrderDraft) {
  const { scrip, side, exits, priceTab } = draft
  const instrument = instrumentText(scrip)
  if (draft.original) return `Your order modification request for ${instrument} has been submitted`

  const price = (value: string | number) => formatPrice(scrip, Number(value) || 0)
  return placedSentence({
    order: `${side} ${quantityText(scrip, draft.quantity, !exits)} of ${instrument} @ ${draftPriceText(draft)}`,
    isStopLoss: takesTrigger(priceTab),
    trigger: priceTab === c.C_S_ORDER_SLLIMIT_TEXT ? triggerOf(draft) : undefined,
    exits,
    price,
  })
}

interface PlacedTerms {
  /** "BUY 10 share(s) of RELIANCE @ Market Price" */
  order: string
  isStopLoss: boolean
  /** Of a stop-loss limit order. */
  trigger?: string | number
  exits: Omit<Exits, 'ltpJump'> | null
  /** Writes a price. */
  price: (value: string | number) => string
}

export function placedSentence({ order, isStopLoss, trigger, exits, price }: PlacedTerms) {
  if (!exits) {
    const triggerText = trigger === undefined ? '' : ` With SL Trigger @${price(trigger)}`
    return `You have placed an ${isStopLoss ? 'SL ' : ''}order to ${order}${triggerText}`
  }
  const stopPrice = Number(exits.stopPrice) ? price(exits.stopPrice) : 'Market Price'
  const stop = `with SL Trigger @${price(exits.stopTrigger)} , SL @${stopPrice}`
  if (exits.kind === 'cover') return `You have placed an Intraday(CO) order to ${order} ${stop}`
  const target = `Trailing SL @${price(exits.stopJump)} and Book Profit @${price(exits.target)}`
  return `You have placed an Intraday(BO) order to ${order} ${stop} , ${target}`
}
