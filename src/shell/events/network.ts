import { toastservice } from '@/core/dialogs'
import { d, g } from '@/core/state'
import { network } from '@/platform/network'

export const offlineText = 'No Internet. Please Check your internet connection.'

const onlineText = 'You are now online.'

const lookAgainMs = 3000

let listens = false
let nextLook: ReturnType<typeof setTimeout> | undefined

/** Returns whether the phone is online, and subscribes to network changes on the first call. */
export async function checkNetwork() {
  if (!listens) network.onChange(({ connected }) => (connected ? onOnline() : onOffline()))
  listens = true
  d.NetWorkConnected = await isOnline()
  return d.NetWorkConnected
}

export const isOnline = () =>
  network.status().then(
    ({ connected }) => connected,
    () => false,
  )

/** The "online" toast is shown only after an "offline" toast. */
function onOnline() {
  // Also the toast of a request that was not sent, which has the same text.
  toastservice.withdraw(offlineText)
  if (g.nwPopupOpen) {
    toastservice.showAtBottom(onlineText)
    setTimeout(() => g.pubsub.publish('NW:SWITCH', true), 500)
  }
  d.NetWorkConnected = true
  g.nwPopupOpen = false
}

function onOffline() {
  d.NetWorkConnected = false
  toastservice.withdraw(onlineText)
  if (!g.nwPopupOpen) toastservice.showAtBottom(offlineText)
  g.nwPopupOpen = true
  waitForNetwork()
}

/**
 * Android also reports a network as lost when it only blocks it for a sleeping app, and may not tell when the app can
 * use it again. Without asking, no order could be sent until the next change of the network.
 */
function waitForNetwork() {
  clearTimeout(nextLook)
  nextLook = setTimeout(() => void look(), lookAgainMs)
}

async function look() {
  if (d.NetWorkConnected) return
  if (await isOnline()) onOnline()
  else waitForNetwork()
}
