import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { disclosedError } from './disclosed'
import { daysOf, limitOf, productOf, triggerOf, type OrderDraft } from './draft'
import { takesPrice, takesTrigger } from './order-types'
import { hasPrice, isOnTick, tickOf } from './prices'
import { hasExits } from './products'
import { hasLot, lotSizeOf, noLotText, quantityStep } from './quantity'

/** Why an order cannot go out, and the field in which to correct it. */
export interface Objection {
  field: 'product' | 'quantity' | 'price' | 'trigger' | 'disclosed' | 'days' | 'exits'
  message: string
}

const objection = (field: Objection['field'], message: string): Objection => ({ field, message })

/** The broker's text. The fallback keeps a refusal from being silent when its messages have not loaded. */
const text = (code: string, fallback: string) => g.dMsgMaster.getItem(code) || fallback

/** Whether the fields that the price tab needs are filled in, so that the order can be asked for. */
export function isFilledIn(draft: OrderDraft) {
  const { scrip, priceTab } = draft
  return (
    (draft.quantity > 0 || draft.original !== null) &&
    (!takesPrice(priceTab) || hasPrice(scrip, draft.price)) &&
    (!takesTrigger(priceTab) || triggerOf(draft) !== 0)
  )
}

/** Returns the first objection to an order, or undefined when it may be sent. */
export function checkOrder(draft: OrderDraft): Objection | undefined {
  if (!draft.product) return objection('product', 'Please select a product')
  // Once the entry of a cover or bracket order is filled, only its exits are left to modify.
  const isExitsOnly = draft.exits !== null && draft.original?.quantity === 0
  const ofEntry = isExitsOnly ? undefined : (checkQuantity(draft.scrip, draft.quantity) ?? checkPrices(draft))
  return ofEntry ?? checkExits(draft) ?? checkTerms(draft)
}

export function checkQuantity(scrip: clsScripDetail, quantity: number) {
  if (!hasLot(scrip)) return objection('quantity', noLotText)
  const step = quantityStep(scrip)
  if (!(quantity > 0)) return objection('quantity', 'Minimum Quantity/Lot required')
  if (quantity < step) return objection('quantity', `Minimum Quantity/Lot required ${lotSizeOf(scrip)}`)
  if (quantity % step)
    return objection('quantity', `Quantity should be multiple of lot size ${lotSizeOf(scrip)}`)
  return undefined
}

export function checkTick(scrip: clsScripDetail, price: Numeric, field: 'price' | 'trigger') {
  if (isOnTick(scrip, price)) return undefined
  const start =
    field === 'price'
      ? text('KXQT62', 'Price should be a multiple of ')
      : text('KXQT69', 'Trigger price should be a multiple of ')
  return objection(field, start + tickOf(scrip) + text('KXQT63', '.'))
}

/** The limit and the trigger, as far as the price tab has them. */
export function checkPrices(draft: OrderDraft) {
  const { scrip, priceTab, side } = draft
  const [limit, trigger] = [limitOf(draft), triggerOf(draft)]
  const offTick = checkTick(scrip, limit, 'price') ?? checkTick(scrip, trigger, 'trigger')
  if (offTick) return offTick
  if (takesTrigger(priceTab) && (!trigger || !hasPrice(scrip, trigger)))
    return objection('trigger', 'Trigger Price must be provided')
  if (takesPrice(priceTab) && !hasPrice(scrip, draft.price))
    return objection(
      'price',
      takesTrigger(priceTab) ? 'SL Limit Price must be provided' : 'Price is Required',
    )
  if (priceTab !== c.C_S_ORDER_SLLIMIT_TEXT) return undefined
  if (side === c.C_S_ORDER_BUY_TEXT && trigger > limit)
    return objection('trigger', text('KXQT71', 'The trigger price cannot be above the price.'))
  if (side === c.C_S_ORDER_SELL_TEXT && trigger < limit)
    return objection('trigger', text('KXQT73', 'The trigger price cannot be below the price.'))
  return undefined
}

/** Names the price that a cover or bracket order still lacks. */
export function missingExit(exits: OrderDraft['exits'], needsStop = true) {
  if (!exits || (needsStop && !(Number(exits.stopTrigger) > 0)))
    return { field: 'stopTrigger', message: 'Stop Loss Trigger Price must be provided' } as const
  if (exits.kind === 'bracket' && !(Number(exits.target) > 0))
    return { field: 'target', message: 'Book Profit Price must be provided' } as const
  return undefined
}

function checkExits(draft: OrderDraft) {
  const { exits, priceTab } = draft
  if (!hasExits(productOf(draft))) return undefined
  // The stop-loss leg of a pending order may have been cancelled: the ticket knows whether it has.
  const missing = missingExit(exits, !draft.original)
  if (missing) return objection('exits', missing.message)
  if (draft.original) return undefined
  // The entry has no trigger, and a price of 0 there means "at market": either would trade at once.
  if (takesTrigger(priceTab) || (takesPrice(priceTab) && !limitOf(draft)))
    return objection('price', 'Cover and bracket orders enter at the market or at a limit other than 0')
  return undefined
}

/** Cover and bracket orders go out without these terms. */
function checkTerms(draft: OrderDraft) {
  if (draft.exits) return undefined
  // On its last day a pending order can still be changed without being prolonged.
  if (draft.validity === c.C_S_VALUE_GTD && !daysOf(draft) && !(draft.original && draft.lastDay))
    return objection('days', 'Please choose the date till which the order is valid')
  const error = disclosedError(draft)
  return error ? objection('disclosed', error) : undefined
}
