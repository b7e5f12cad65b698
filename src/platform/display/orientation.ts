import { plugin } from '../plugin'
import { onPhone } from '../runtime'

const load = () => import('@capacitor/screen-orientation')

type Listener = (isLandscape: boolean) => void
const isWide = (type: string) => type.startsWith('landscape')

async function followPhone(listener: Listener) {
  const handle = await plugin(load, ({ ScreenOrientation }) =>
    ScreenOrientation.addListener('screenOrientationChange', ({ type }) => listener(isWide(type))),
  )
  const { type } = await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.orientation())
  listener(isWide(type))
  return () => handle.remove()
}

/** Which way round the screen stands. A browser window has no say in that: there nothing happens. */
export const orientation = {
  canTurn: onPhone,
  lock: async (way: 'portrait' | 'landscape') => {
    if (onPhone) await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.lock({ orientation: way }))
  },
  unlock: async () => {
    if (onPhone) await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.unlock())
  },
  /** Calls the listener now and after each turn. Returns a function that ends this. */
  follow: (listener: Listener) => {
    if (!onPhone) return () => {}
    let isEnded = false
    const following = followPhone((isLandscape) => isEnded || listener(isLandscape))
    following.catch(() => {})
    return () => {
      isEnded = true
      void following.then((end) => end()).catch(() => {})
    }
  },
}
