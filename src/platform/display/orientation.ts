import { plugin } from '../plugin'
import { onPhone } from '../runtime'

const load = () => import('@capacitor/screen-orientation')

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
  follow: (listener: (isLandscape: boolean) => void) => {
    if (!onPhone) return () => {}
    // Of an iPhone the plugin would tell how it is held, also while the screen stays as it is. The page's own shape says
    // too little: above a keyboard an upright one can be wider than high.
    const tell = () => listener(window.orientation % 180 !== 0)
    window.addEventListener('orientationchange', tell)
    tell()
    return () => window.removeEventListener('orientationchange', tell)
  },
}
