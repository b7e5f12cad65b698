import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { lookUpScrips } from '@/services/scrips'
import { goByName } from '@/ui/stack'
import { recommendedOrder, type Recommendation } from './recommended-order'

/**
 * Opens the order ticket for a recommendation. While nobody is logged in, the request is stored for `openPushed`.
 */
export async function doPushBuySellAction(action: string, payload: Recommendation) {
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
    return
  }
  const scrips = await lookUpScrips([{ nMarketSegmentId: segment, nToken: token }]).catch(
    (error: unknown) => {
      logError('AppComponent', 'doPushBuySellAction', error)
      toastservice.showAtBottom('Unable to get scrip details.')
      return []
    },
  )
  const scrip = scrips.at(-1)
  if (!scrip) return
  orderTicket.go(recommendedOrder(action, payload, scrip))
}

/**
 * Opens the order or the screen that a push message asked for before the login. A main tab calls it in `onDidEnter`.
 * The request is cleared first, so that one that fails is not repeated on every return to the tab.
 */
export async function openPushed() {
  const order = g.pushOEObj
  if (order) {
    g.pushOEObj = undefined
    const scrip = `${order.MktSegId}$${order.Token}`
    await doPushBuySellAction(order.Action, { ...order.notificationobj, scrip })
  } else if (g.pushRedirectState) {
    const target = g.pushRedirectState
    g.pushRedirectState = ''
    goByName(target)
  }
}
