import { CommonMethods } from '@/core/common'
import { AlertService } from '@/core/dialogs'
import { g } from '@/core/state'
import { doPushBuySellAction, recommendsOrder, wordFor } from '@/orderentry/public/open-recommended-order'
import type { PushMessage } from '@/platform/push'
import { phoneKind } from '@/platform/runtime'
import { closeSheetsWhenCovered, current, go } from '@/ui/stack'
import { openWebPage } from '../public/open-web-page'
import { isHeldByNotices } from '../public/user/landing-page'
import { confirmSession } from '../session/session-check'

declare module '@/core/events/topics' {
  interface Topics {
    /** A recommendation has arrived while the notification hub is on top. */
    APP_RECO_ALERT: PushMessage
  }
}

const hub = 'recommendation'

/** The push service may deliver a message twice. */
function firstTime() {
  let last = ''
  return (id: string) => {
    const isRepeated = id !== '' && id === last
    last = id
    return !isRepeated
  }
}
const isFirstShowing = firstTime()
const isFirstOrder = firstTime()

/** These two name no scrip themselves. */
const notices = ['DATE AND TIME MODIFIED', 'DATE AND TIME EXTENDED']

/** What the sender wrote. All of it is outside input: every value is read as text. */
function contentOf({ id, message, data }: PushMessage) {
  const text = (name: string) => {
    const value = data[name]
    return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
  }
  const names = ['action', 'scrip', 'price', 'slprice', 'sqprice', 'recoId', 'orderCartId'] as const
  const order = Object.fromEntries(names.map((name) => [name, text(name)])) as Record<
    (typeof names)[number],
    string
  >
  const scripInfo = text('scripInfo')
  return {
    order,
    id: text('notId') || id,
    reportUrl: text('reportUrl'),
    words:
      scripInfo && notices.includes(message.trim().toUpperCase()) ? `${message} for ${scripInfo}` : message,
  }
}

/**
 * Handles a push message: a report opens in the browser, a recommendation in a dialog that leads to a filled ticket,
 * and anything else is shown as text. Nothing is ever sent without the user.
 */
export async function receivePush(push: PushMessage) {
  const isTapped = !push.foreground
  if (isTapped) await confirmSession()
  const { order, id, reportUrl, words } = contentOf(push)
  const isIos = phoneKind === 'ios'
  const hasOrder = recommendsOrder(order.action, order)

  /** The dialog and, on iOS, the tapped notification lead to the same ticket: it opens once. */
  let opening = Promise.resolve(false)
  const openOrder = () =>
    (opening = opening.then((isOpen) => isOpen || doPushBuySellAction(order.action, order)))

  if (push.action) {
    isFirstShowing(id)
    return isFirstOrder(id) && hasOrder ? openOrder() : undefined
  }
  const opensReport = reportUrl !== '' && (isIos || isTapped)
  if (opensReport) void openWebPage(reportUrl)
  else if (push.message && order.action) {
    g.User.notificationFlag.recommendations = 1
    if (isFirstShowing(id)) showRecommendation(push, words, order.action, hasOrder ? openOrder : undefined)
  } else if (push.message) {
    g.User.notificationFlag.alerts = 1
    const { unicodeToChar } = CommonMethods
    void AlertService.showAlertWithFormattedMessage(unicodeToChar(words), unicodeToChar(push.title))
  } else if (isTapped && !hasOrder && !mustWait()) showHub()
  // Android hands over no text of a tapped notification: nothing has been shown that could lead to the ticket.
  const opensOrder = isTapped && hasOrder && (isIos || (!push.message && !opensReport))
  return opensOrder && isFirstOrder(id) ? openOrder() : undefined
}

/** Until the user has logged in and read the notices nothing may cover them. The hub then opens after them. */
function mustWait() {
  const waits = !g.User.OCToken || isHeldByNotices()
  if (waits) g.pushRedirectState = hub
  return waits
}

function showHub() {
  if (current.value?.name !== hub) go(hub)
  closeSheetsWhenCovered()
}

/** Without an order there is only more to read. */
function showRecommendation(push: PushMessage, words: string, action: string, openOrder?: () => unknown) {
  if (mustWait()) return
  const button = wordFor(action)
  const isInHub = current.value?.name === hub
  if (isInHub) g.pubsub.publish('APP_RECO_ALERT', push)
  const show = (texts: string[], onFirst?: () => unknown, onSecond?: () => unknown) =>
    void AlertService.showRecoAlert(push.title, words, button, texts, onFirst, onSecond)
  if (openOrder && isInHub) show(['close', button], undefined, openOrder)
  else if (openOrder) show(['Show More', button], showHub, openOrder)
  else if (isInHub) show(['close'])
  else show(['close', 'Show More'], undefined, showHub)
}
