import { plugin } from './plugin'
import { onPhone } from './runtime'

const load = () => import('@capacitor/status-bar')

/** The system's bar at the top of the screen. A browser has none: there nothing happens. */
export const statusBar = {
  hide: async () => {
    if (onPhone) await plugin(load, ({ StatusBar }) => StatusBar.hide())
  },
  show: async () => {
    if (onPhone) await plugin(load, ({ StatusBar }) => StatusBar.show())
  },
  /** The app begins below the bar, not under it. */
  keepAbove: async () => {
    if (onPhone) await plugin(load, ({ StatusBar }) => StatusBar.setOverlaysWebView({ overlay: false }))
  },
  /** Signs that can be read on the app's theme; without one, as the system likes. */
  suit: async (theme?: 'light' | 'dark') => {
    if (!onPhone) return
    await plugin(load, ({ StatusBar, Style }) =>
      StatusBar.setStyle({
        style: theme === 'dark' ? Style.Dark : theme === 'light' ? Style.Light : Style.Default,
      }),
    )
  },
}
