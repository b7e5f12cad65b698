import { plugin } from './plugin'
import { onPhone } from './runtime'

const load = () => import('@capacitor/screen-orientation')

/** Which way round the screen stands. A browser window has no say in that: there nothing happens. */
export const orientation = {
  lock: async (way: 'portrait' | 'landscape') => {
    if (onPhone) await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.lock({ orientation: way }))
  },
  unlock: async () => {
    if (onPhone) await plugin(load, ({ ScreenOrientation }) => ScreenOrientation.unlock())
  },
}
