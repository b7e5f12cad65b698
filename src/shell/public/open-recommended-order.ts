import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { openRecommendedCart } from '@/ordercart/public/recommended-cart'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { checkMayTrade } from '@/orderentry/public/open-order'
import { lookUpScrips } from '@/services/scrips'
import { TransactionService } from '@/services/transaction'
import { current, goByName } from '@/ui/stack'
import { recommendedOrder, type Recommendation } from './recommended-order'

/** Tells after a request whether the user still is where it was made. */
function stayer() {
  const [screen, user] = [current.value, g.User]
  return () => current.value === screen && g.User === user
}

/** Opens the filled ticket, if the user may trade the scrip. Returns whether it did. */
export function openRecommendedOrder(action: string, reco: Recommendation, scrip: clsScripDetail) {
  if (!checkMayTrade(scrip)) return false
  orderTicket.go(recommendedOrder(action, reco, scrip))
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
  openRecommendedCart(reply.data!, recoId)
  return true
}

/**
 * Opens the order ticket or the cart that a push message recommends, and resolves with whether it did. While nobody is
 * logged in, the request is stored for `openPushed`. A message without an action recommends nothing.
 */
export async function doPushBuySellAction(action: string, payload: Recommendation): Promise<boolean> {
  if (!action.trim()) return false
  const [segment = '', token = ''] = payload.scrip.split('$')
  if (!g.User.OCToken) {
    g.pushOEObj = {
      Action: action,
      MktSegId: segment,
      Token: token,
      NotificationPrice: payload.price ?? '',
      RecoId: payload.recoId ?? '',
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
  const scrip = scrips.at(-1)
  if (scrip) return openRecommendedOrder(action, payload, scrip)
  toastservice.showAtBottom('Unable to get scrip details.')
  return false
}

/**
 * Opens the order or the screen that a push message asked for before the login. A main tab calls it in `onDidEnter`.
 * The request is cleared first, so that one that fails is not repeated on every return to the tab.
 */
export async function openPushed() {
  const [order, target] = [g.pushOEObj, g.pushRedirectState]
  g.pushOEObj = undefined
  g.pushRedirectState = ''
  if (order) {
    const scrip = `${order.MktSegId}$${order.Token}`
    await doPushBuySellAction(order.Action, { ...order.notificationobj, scrip })
  } else if (target) goByName(target)
}
