import { toastservice } from '@/core/dialogs'
import { d, g } from '@/core/state'
import { network } from '@/platform/network'

export const offlineText = 'No Internet. Please Check your internet connection.'

let listens = false

/** Whether the phone is online; from now on the app also hears of every change. */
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

/** Only who has been told of the loss is told of the return. */
function onOnline() {
  if (g.nwPopupOpen) {
    toastservice.showAtBottom('You are now online.')
    setTimeout(() => g.pubsub.publish('NW:SWITCH', true), 500)
  }
  d.NetWorkConnected = true
  g.nwPopupOpen = false
}

function onOffline() {
  d.NetWorkConnected = false
  if (!g.nwPopupOpen) toastservice.showAtBottom(offlineText)
  g.nwPopupOpen = true
}
