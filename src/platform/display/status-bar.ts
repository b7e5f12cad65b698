import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { guarded } from '../plugin'
import { onPhone } from '../runtime'

/**
 * The system's bars. The phone draws them over the page, which leaves their space itself. A browser has none: there
 * nothing happens.
 */
export const statusBar = {
  hide: async () => {
    if (onPhone) await guarded(() => SystemBars.hide({ bar: SystemBarType.StatusBar }))
  },
  show: async () => {
    if (onPhone) await guarded(() => SystemBars.show({ bar: SystemBarType.StatusBar }))
  },
  /** Signs that can be read on the app's theme, also in the navigation bar at the bottom. */
  suit: async (theme: 'light' | 'dark') => {
    const style = theme === 'dark' ? SystemBarsStyle.Dark : SystemBarsStyle.Light
    if (onPhone) await guarded(() => SystemBars.setStyle({ style }))
  },
}
