import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { limitOf, takesPrice, takesTrigger, triggerOf, type OrderDraft } from './draft'
import { formatPrice } from './prices'
import { countsLots, lotsOf } from './quantity'
import { scripInfoOf } from './request'

const commodities: string[] = [c.C_S_NSE_COMM_DESC, c.C_S_BSE_COMM_DESC]
const contractsInUnits: number[] = [c.C_V_NSE_DERIVATIVES, c.C_V_BSE_DERIVATIVES, c.C_V_NCDEX_DERIVATIVES]

/** "RELIANCE", "NIFTY 26 JUN FUT", "NIFTY 26 JUN OPT 24000 CE" */
export function instrumentText(scrip: clsScripDetail) {
  const { symbol, expiry_date: expiry, strike_price: strike, option_type: type } = scripInfoOf(scrip)
  const option = strike ? ` ${strike} ${type}` : ''
  if (commodities.includes(scrip.displayExchange))
    return `${symbol} ${scrip.displayExpiryDate} ${scrip.displayInstrument}${option}`
  if (!expiry) return symbol
  return `${symbol} ${expiry.slice(0, 2)} ${expiry.slice(2, 5)} ${option ? `OPT${option}` : 'FUT'}`
}

/** "10 share(s)", "3 Lot", and where orders count the units of a contract "2 Lot (150)". */
export function quantityText(scrip: clsScripDetail, quantity: number, withUnits = true) {
  if (countsLots(scrip)) return `${quantity} Lot`
  if (!contractsInUnits.includes(scrip.scripDet.MktSegId)) return `${quantity} share(s)`
  return `${lotsOf(scrip, quantity)} Lot${withUnits ? ` (${quantity})` : ''}`
}

export const priceText = (draft: OrderDraft) =>
  takesPrice(draft.priceTab) ? formatPrice(draft.scrip, limitOf(draft)) : 'Market Price'

/** The sentence that repeats an accepted order. */
export function resultSentence(draft: OrderDraft) {
  const { scrip, side, exits, priceTab } = draft
  const instrument = instrumentText(scrip)
  if (draft.original) return `Your order modification request for ${instrument} has been submitted`

  const price = (value: string | number) => formatPrice(scrip, Number(value) || 0)
  const order = `order to ${side} ${quantityText(scrip, draft.quantity, !exits)} of ${instrument} @ ${priceText(draft)}`
  if (!exits) {
    const trigger =
      priceTab === c.C_S_ORDER_SLLIMIT_TEXT ? ` With SL Trigger @${price(triggerOf(draft))}` : ''
    return `You have placed an ${takesTrigger(priceTab) ? 'SL ' : ''}${order}${trigger}`
  }
  const stop = `with SL Trigger @${price(exits.stopTrigger)} , SL @${price(exits.stopPrice)}`
  if (exits.kind === 'cover') return `You have placed an Intraday(CO) ${order} ${stop}`
  const target = `Trailing SL @${price(exits.stopJump)} and Book Profit @${price(exits.target)}`
  return `You have placed an Intraday(BO) ${order} ${stop} , ${target}`
}
