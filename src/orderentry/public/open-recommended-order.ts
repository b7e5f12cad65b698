import type { SideText } from '@/core/constants/kinds'
import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { mayReplaceOpenCart } from '@/ordercart/public/open-cart'
import { openRecommendedCart } from '@/ordercart/public/open-recommended-cart'
import { indianDay } from '@/platform/indian-time'
import { lookUpScrips } from '@/services/scrips'
import { TransactionService } from '@/services/transaction'
import { isHeldByNotices } from '@/shell/public/user/landing-page'
import { closeSheetsWhenCovered, current, goByName } from '@/ui/stack'
import { orderTicket } from '../orderentry.routes'
import { checkMayTrade } from './open-order'
import { recommendedOrder, sideOf, type Recommendation } from './recommended-order'

/** Tells after a request whether the user still is where it was made. */
function stayer() {
  const [screen, user] = [current.value, g.User]
  return () => current.value === screen && g.User === user
}

/** Opens the filled ticket, if the user may trade the scrip. Returns whether it did. */
export function openRecommendedOrder(side: SideText, reco: Recommendation, scrip: clsScripDetail) {
  if (!checkMayTrade(scrip)) return false
  orderTicket.go(recommendedOrder(side, reco, scrip))
  // The confirmation of another order would stand over this ticket.
  closeSheetsWhenCovered()
  return true
}

/** Loads a cart that the broker recommends and opens it. Resolves with false, after a toast, when there is none. */
export async function openRecommendedCartOf(cartId: string, recoId: string) {
  if (checkGuestMode()) return false
  const isStillHere = stayer()
  const reply = await TransactionService.getOrdercartDetails(cartId).catch(() => undefined)
  if (!isStillHere()) return false
  if (reply?.status !== 'success' || !Object.keys(reply.data ?? {}).length) {
    toastservice.showAtBottom('Unable to open order cart, kindly contact administrator.')
    return false
  }
  if (!(await mayReplaceOpenCart()) || !isStillHere()) return false
  openRecommendedCart(reply.data!, recoId)
  closeSheetsWhenCovered()
  return true
}

/**
 * Whether a push message asks for an order. One without an action doesn't, nor does "HOLD". A cart has its own sides,
 * so any word will do.
 */
export const recommendsOrder = (action: string, { orderCartId }: Recommendation) =>
  Boolean(orderCartId ? action.trim() : sideOf(action))

/** What the button for a pushed order says: the broker's own word, but "Buy" for "buy" and "SELL" for "S". */
export function wordFor(action: string) {
  const side = sideOf(action)
  const word = side && action.length < side.length ? side : action
  return word.charAt(0).toUpperCase() + word.slice(1)
}

/**
 * Opens the order ticket or the cart that a push message recommends, and resolves with whether it did. While nobody is
 * logged in, or notices have to be answered first, the request is stored for `openPushed`.
 */
export async function doPushBuySellAction(action: string, payload: Recommendation): Promise<boolean> {
  if (!recommendsOrder(action, payload)) return false
  const [segment = '', token = ''] = payload.scrip.split('$')
  if (!g.User.OCToken || isHeldByNotices()) {
    g.pushOEObj = {
      Action: action,
      MktSegId: segment,
      Token: token,
      NotificationPrice: payload.price ?? '',
      RecoId: payload.recoId ?? '',
      Day: indianDay(),
      notificationobj: payload,
    }
    return false
  }
  if (payload.orderCartId) {
    g.User.recoCartTradeAction = true
    return openRecommendedCartOf(String(payload.orderCartId), payload.recoId ?? '')
  }
  const isStillHere = stayer()
  const scrips = await lookUpScrips([{ nMarketSegmentId: segment, nToken: token }]).catch(
    (error: unknown) => {
      logError('AppComponent', 'doPushBuySellAction', error)
      return []
    },
  )
  if (!isStillHere()) return false
  const [scrip, side] = [scrips.at(-1), sideOf(action)]
  if (scrip && side) return openRecommendedOrder(side, payload, scrip)
  toastservice.showAtBottom('Unable to get scrip details.')
  return false
}

/**
 * Opens the order or the screen that a push message asked for before the landing page. A main tab calls it in `onDidEnter`.
 * The request is cleared first, so that one that fails is not repeated on every return to the tab.
 */
export async function openPushed() {
  const [order, target] = [g.pushOEObj, g.pushRedirectState]
  g.pushOEObj = undefined
  g.pushRedirectState = ''
  // A price from before the night is no longer what the broker recommends.
  if (order?.Day === indianDay()) {
    const scrip = `${order.MktSegId}$${order.Token}`
    await doPushBuySellAction(order.Action, { ...order.notificationobj, scrip })
  } else if (order || target) goByName(target || 'recommendation')
}
