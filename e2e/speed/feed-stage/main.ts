import '@/ui/design'
import { IonicVue } from '@ionic/vue'
import { createApp } from 'vue'
import { g } from '@/core/state'
import { clsCommunicatorProvider } from '@/feed'
import { root, route } from '@/ui/stack'
import App from '../../../src/app.vue'
import { besideTheFloor } from './floor'
import { count } from './prices'
import { perMessage, roundOf, scripOf } from './updates'

// The app's feed and rows without the rest of the app, and an observer that listens on the same socket.

Object.assign(g.User, { sessionId: 'stage', broadcastSocketUrl: `ws://${location.host}/${count}` })
clsCommunicatorProvider.loadCommunicator()
createApp(App).use(IonicVue, { mode: 'md' }).mount('#app')
declare module '@/ui/stack/routes' {
  interface Screens {
    prices: Record<string, never>
  }
}

route('prices', () => import('./prices.vue'))
root('prices')

const socket = clsCommunicatorProvider.BcastComm!.PellowWS.WsClient!
const totals = { arrived: 0, published: 0 }
/** The first messages of quotes, to be played again. */
const recorded: ArrayBuffer[] = []
socket.addEventListener('message', ({ data }: MessageEvent<ArrayBuffer>) => {
  const isCompressed = new Uint8Array(data)[0] === 5 // all else comes plain
  if (!isCompressed) return
  totals.arrived += perMessage
  if (recorded.length < 300) recorded.push(data)
})
g.pubsub.subscribe('MTLRES', () => void totals.published++)

const placeInRound = new Map(Array.from({ length: count }, (_, place) => [scripOf(place, count), place]))

/** How many of the rows in view lack an update that was among the first so many. */
function rowsBehind(updates: number) {
  return [...document.querySelectorAll<HTMLElement>('[data-token]')].filter((row) => {
    const { top, bottom } = row.getBoundingClientRect()
    if (bottom <= 0 || top >= innerHeight) return false
    const due = Math.floor((updates - 1 - placeInRound.get(Number(row.dataset.token))!) / count)
    const price = row.querySelector('.z-price')!.textContent
    return due >= 0 && (!parseFloat(price) || roundOf(price) < due)
  }).length
}

const receive = (data: ArrayBuffer) => clsCommunicatorProvider.BcastComm!.onSocketDataReceive(data)
const nextFrame = () => new Promise(requestAnimationFrame)

export const stage = {
  totals,
  rowsBehind,
  besideTheFloor: (frames: string[], rounds: number) => besideTheFloor(frames, rounds, receive),

  /** What has arrived when a frame begins is due in that frame; this counts the frames that are later than the next. */
  async watch(frames: number) {
    const arrived: number[] = []
    const late = { byOneFrame: 0, byMore: 0 }
    while (arrived.length < frames) {
      await nextFrame()
      // The observer runs first in each frame: the page is as the frame before has drawn it.
      if (rowsBehind(arrived.at(-2) ?? 0)) late.byMore++
      else if (rowsBehind(arrived.at(-1) ?? 0)) late.byOneFrame++
      arrived.push(totals.arrived)
    }
    return late
  },

  async scroll(seconds: number) {
    const list = await document.querySelector('ion-content')!.getScrollElement()
    for (const end = performance.now() + seconds * 1000; performance.now() < end; await nextFrame())
      list.scrollTop += 15
  },

  /** Hands the socket the recorded messages again and again, as fast as the page takes them. */
  async flood(updates: number) {
    for (const end = totals.published + updates; totals.published < end; await nextFrame())
      recorded.forEach(receive)
  },
}

declare global {
  interface Window {
    feedStage: typeof stage
  }
}
window.feedStage = stage
