import { device } from './device'
import { PlatformError } from './error'
import { lifecycle } from './lifecycle'
import { guarded, olderPlugin, plugin } from './plugin'
import { onPhone, phoneKind } from './runtime'
import { draw, openPanel } from './simulated/simulated-panel'

/** A page shown over the app until the user or the app closes it. */
export interface InAppPage {
  /** Called when a page has loaded. Addresses of other origins are reported only on a phone. */
  onLoad(listener: (url: string) => void): void
  /** The page is gone, whoever closed it. */
  onExit(listener: () => void): void
  /** Runs a script in the shown page and returns its value. */
  run(script: string): Promise<unknown>
  close(): void
}

interface InAppOptions {
  /** Start without cookies and kept files. */
  clearCache?: boolean
}

/** A tab of the phone's browser, shown over the app. The app can neither inspect nor close it. */
interface BrowserTab {
  /** Called once, when the first page has loaded; on Android as soon as the tab is open. */
  onLoad(listener: () => void): void
  onFinish(listener: () => void): void
}

export interface Browser {
  /** Hands the address to the system's browser, store, dialler, mail, maps or UPI app. Rejects other schemes. */
  openOutside(url: string): Promise<void>
  openInApp(url: string, options?: InAppOptions): Promise<InAppPage>
  /** Opens a tab. The listeners of an earlier tab are removed. */
  openTab(url: string): Promise<BrowserTab>
}

/** Accepts only http and https: another scheme could run a script as the app. */
export function pageAddress(url: string) {
  const address = new URL(url, location.href)
  if (!/^https?:$/.test(address.protocol))
    throw new PlatformError('refused', `No web page: ${address.protocol}`)
  return address.href
}

/** Payment pages link to UPI apps, to any or to a certain one. `capacitor.config.ts` lists the same. */
export const upiSchemes = ['upi', 'phonepe', 'paytmmp', 'tez', 'gpay', 'bhim']

/** Web pages, calls, mail, maps, UPI payments and the two app stores. */
const outsideSchemes = ['http', 'https', 'tel', 'mailto', 'geo', ...upiSchemes, 'market', 'itms-apps']

/** Addresses come from the server. With another scheme ("intent:", "file:") one could start anything on the phone. */
function outsideAddress(url: string) {
  if (!url.trim()) throw new PlatformError('refused', 'There is no address to open')
  const { protocol, href } = new URL(url, location.href)
  if (!outsideSchemes.includes(protocol.slice(0, -1)))
    throw new PlatformError('refused', `Unknown scheme: ${protocol}`)
  return href
}

/** The plugin installs itself as a global. */
interface PluginPage {
  addEventListener(
    type: 'loadstop' | 'exit' | 'customscheme',
    listener: (event: { url?: string }) => void,
  ): void
  executeScript(script: { code: string }, done: (values?: unknown[]) => void): void
  close(): void
}
declare const cordova: { InAppBrowser: { open(url: string, target: string, options?: string): PluginPage } }

const load = () => import('@capacitor/browser')
/** On Android the location bar is shown, because the address is not visible otherwise. */
const inAppLook = `location=${phoneKind === 'ios' ? 'no' : 'yes'},hidenavigationbuttons=yes`

/** Something that happens once. Whoever listens too late is told at once. */
function moment() {
  const listeners: (() => void)[] = []
  let hasCome = false
  return {
    come() {
      hasCome = true
      listeners.splice(0).forEach((listener) => listener())
    },
    listen: (listener: () => void) => (hasCome ? listener() : void listeners.push(listener)),
  }
}

const phoneBrowser: Browser = {
  openOutside: (url) => olderPlugin(() => void cordova.InAppBrowser.open(outsideAddress(url), '_system')),
  openInApp: (url, { clearCache } = {}) =>
    olderPlugin(async () => {
      // Up to Android 10 the keyboard covers the lower part of a page that hides the status bar. The web view's own name
      // doesn't tell: Android 16 calls itself 10 there.
      const isOld = phoneKind === 'android' && parseInt((await device.info()).osVersion, 10) <= 10
      // Without the "no" Android would also clear them for all later pages.
      const options = `clearcache=${clearCache ? 'yes' : 'no'},fullscreen=${isOld ? 'no' : 'yes'},${inAppLook}`
      const page = cordova.InAppBrowser.open(pageAddress(url), '_blank', options)
      // A link to a UPI app: the page itself can't open it.
      page.addEventListener('customscheme', (event) => {
        void phoneBrowser.openOutside(event.url ?? '').catch(console.warn)
      })
      return {
        onLoad: (listener) => page.addEventListener('loadstop', (event) => listener(event.url ?? '')),
        onExit: (listener) => page.addEventListener('exit', () => listener()),
        run: (script) =>
          new Promise((resolve) => page.executeScript({ code: script }, (values) => resolve(values?.[0]))),
        close: () => page.close(),
      } satisfies InAppPage
    }),
  openTab: (url) =>
    plugin(load, async ({ Browser }) => {
      await Browser.removeAllListeners()
      const [loaded, finished] = [moment(), moment()]
      await Browser.addListener('browserPageLoaded', loaded.come)
      await Browser.addListener('browserFinished', finished.come)
      // An iPhone answers when the tab has slid in, and the page may have loaded by then.
      await Browser.open({ url: pageAddress(url) })
      if (phoneKind === 'android') {
        // Firefox never reports a loaded page, and Chrome only until it has been restarted.
        loaded.come()
        // The tab ends without a word when the user comes back by the app's icon.
        const stop = lifecycle.onResume(() => {
          stop()
          finished.come()
        })
      }
      return { onLoad: loaded.listen, onFinish: finished.listen } satisfies BrowserTab
    }),
}

/** Simulates the in-app browser with a frame over the app. */
function openFrame(url: string): InAppPage {
  const loaded: ((url: string) => void)[] = []
  const gone: (() => void)[] = []
  const frame = document.createElement('iframe')
  frame.style.cssText = 'flex:1; width:100%; border:0; background:#fff'
  frame.title = 'In-app browser'
  frame.src = pageAddress(url)
  const own = () => {
    try {
      return frame.contentWindow?.document ? (frame.contentWindow as Window & typeof globalThis) : undefined
    } catch {
      return undefined // A page of another server can't be looked into.
    }
  }
  frame.onload = () => loaded.forEach((listener) => listener(own()?.location.href ?? frame.src))

  const button = draw(
    'button',
    'border:0; background:none; color:inherit; font:inherit; padding:12px 16px',
    'Close',
  )
  const address = draw('span', 'overflow:hidden; text-overflow:ellipsis; white-space:nowrap', frame.src)
  const bar = draw('div', 'display:flex; align-items:center; background:#2b2d31; color:#fff', [
    button,
    address,
  ])
  const column =
    'position:fixed; inset:0; z-index:99999; width:min(100%, 480px); margin:auto; display:flex; flex-direction:column'
  const close = openPanel(draw('div', column, [bar, frame]), () => gone.forEach((listener) => listener()))
  button.onclick = close
  return {
    onLoad: (listener) => void loaded.push(listener),
    onExit: (listener) => void gone.push(listener),
    run: (script) =>
      guarded(() => {
        const page = own()
        if (!page) throw new PlatformError('refused', 'The page belongs to another server')
        return page.eval(script) as unknown
      }),
    close,
  }
}

const simulatedBrowser: Browser = {
  openOutside: (url) => guarded(() => void window.open(outsideAddress(url), '_blank', 'noopener')),
  openInApp: (url) => guarded(() => openFrame(url)),
  openTab: (url) =>
    guarded(() => {
      const page = openFrame(url)
      return { onLoad: (listener) => page.onLoad(() => listener()), onFinish: page.onExit }
    }),
}

export const browser: Browser = onPhone ? phoneBrowser : simulatedBrowser
