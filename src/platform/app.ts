import { version } from '../../package.json'
import { plugin } from './plugin'
import { onPhone, phoneKind } from './runtime'
import { simulated } from './simulated/simulated-device'
import { draw, openPanel } from './simulated/simulated-panel'

interface AppInfo {
  name: string
  /** The name under which the app stores know it. */
  id: string
  version: string
  build: string
}

export interface App {
  info(): Promise<AppInfo>
  /** Takes the system's picture away, which covers the app while it starts. */
  hideSplash(): Promise<void>
  /** Closes the app. An iPhone doesn't let an app close itself: there it starts anew. */
  exit(): Promise<void>
}

const load = () => import('@capacitor/app')
const loadSplash = () => import('@capacitor/splash-screen')

let toldSplashGone = () => {}
/** Resolves when the first screen can be seen. */
export const splashGone = new Promise<void>((resolve) => (toldSplashGone = resolve))

const phoneApp: App = {
  info: () => plugin(load, ({ App }) => App.getInfo()),
  hideSplash: () => plugin(loadSplash, ({ SplashScreen }) => SplashScreen.hide()).finally(toldSplashGone),
  // Without the opening picture an iPhone's page would be empty while it asks for the server's certificate.
  exit: () =>
    phoneKind === 'ios'
      ? plugin(loadSplash, ({ SplashScreen }) => SplashScreen.show({ autoHide: false })).finally(() =>
          location.reload(),
        )
      : plugin(load, ({ App }) => App.exitApp()),
}

const simulatedApp: App = {
  info: async () => ({ name: 'Zolt', id: 'app.zolt', version, build: version }),
  hideSplash: async () => toldSplashGone(),
  async exit() {
    simulated.exited = true
    const style =
      'position:fixed; inset:0; z-index:100001; display:grid; place-items:center; padding:24px; text-align:center;' +
      'background:#17181a; color:#fff'
    openPanel(draw('div', style, 'The app has been closed. Reload the page to start it again.'), () =>
      location.reload(),
    )
  },
}

export const app: App = onPhone ? phoneApp : simulatedApp
