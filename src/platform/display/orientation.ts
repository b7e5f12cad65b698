import { plugin } from '../plugin'
import { onPhone } from '../runtime'

const load = () => import('@capacitor/screen-orientation')

/** Which way round the screen stands. A browser window has no say in that: there nothing happens. */
export const orientation = {
  lock: async (way: 'portrait' | 'landscape') => {
    if (onPhone) await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.lock({ orientation: way }))
  },
  unlock: async () => {
    if (onPhone) await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.unlock())
  },
  /**
   * Calls the listener now and after each turn. A tablet or an unfolded phone can't turn the app: there it is an upright
   * column (`ionic.css`). Returns a function that ends this.
   */
  follow: (listener: (isLandscape: boolean, canTurn: boolean) => void) => {
    if (!onPhone) return () => {}
    // Of an iPhone the plugin would tell how it is held, also while the screen stays as it is. The page's own shape says
    // too little: above a keyboard an upright one can be wider than high.
    const tell = () => {
      const canTurn = Math.min(screen.width, screen.height) < 500
      listener(canTurn && window.orientation % 180 !== 0, canTurn)
    }
    // A phone can be unfolded without being turned.
    const events = ['orientationchange', 'resize']
    events.forEach((event) => window.addEventListener(event, tell))
    tell()
    return () => events.forEach((event) => window.removeEventListener(event, tell))
  },
}
