import { send, type Grounds } from '@/account/send'
import type { OrderDraft } from '@/exchange/orders/draft'
import { bracketRequestOf, changeOf, coverRequestOf, orderRequestOf } from '@/exchange/orders/request'
import { sliceNames, sliceRequest, type Slicing } from '@/exchange/orders/slicing'
import { TransactionService as gateway, type Outcome } from '@/services'

function place(order: OrderDraft) {
  const { exits } = order
  if (!exits) return gateway.placeOrder(orderRequestOf(order))
  if (exits.kind === 'cover') return gateway.placeCoverOrder(coverRequestOf(order, exits))
  return gateway.placeBracketOrder(bracketRequestOf(order, exits))
}

function modify(order: OrderDraft, original: NonNullable<OrderDraft['original']>) {
  const { exits } = order
  const { exchange, orderId } = original
  if (!exits) return gateway.modifyOrder(changeOf(orderRequestOf(order), original), exchange, orderId)
  if (exits.kind === 'cover')
    return gateway.modifyCoverOrder(changeOf(coverRequestOf(order, exits), original), exchange, orderId)
  return gateway.modifyBracketOrder(changeOf(bracketRequestOf(order, exits), original), exchange, orderId)
}

/** Sends the order once, by the call for its kind. Never rejects. */
export async function sendOrder(
  order: OrderDraft,
  slicing: Slicing | undefined,
  grounds: Grounds,
): Promise<{ outcome: Outcome<unknown>; clientOrderNumber?: string }> {
  const { original } = order
  if (original)
    return {
      outcome: await send(grounds, () => modify(order, original)),
      clientOrderNumber: original.clientOrderNo,
    }
  if (slicing) {
    const place = () => gateway.bulkOrderEntry(sliceRequest(orderRequestOf(order), slicing))
    return { outcome: await send(grounds, place, sliceNames(order.scrip, slicing)) }
  }
  const outcome = await send(grounds, () => place(order))
  return { outcome, clientOrderNumber: outcome.reply?.data?.clientOrderNumber }
}
