import { readFileSync, statSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join } from 'node:path'
import type { Browser, BrowserContext, Page } from '@playwright/test'
import { indianMoment } from '../../sandbox/clock'
import { pluginEdits } from '../../scripts/phone-android'
import { fixedDay, type Broker } from '../app/broker'
import { shiftDate } from '../shift-date'
import { nativeScripts, type System } from './native-page'
import { pluginsOf, type Plugins } from './plugins'

/** What the native side of the page's bridge gets. */
interface Call {
  type?: string
  callbackId: string
  pluginId?: string
  methodName?: string
  options?: Record<string, unknown>
  service?: string
  action?: string
  actionArgs?: string | unknown[]
}
interface Push {
  id: string
  title?: string
  body?: string
  data: Record<string, string>
}
type Answer = (value: unknown, keep?: boolean, isGood?: boolean) => Promise<void>

const agents = {
  android:
    'Mozilla/5.0 (Linux; Android 13; Redmi Note 9 Build/TP1A; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/140.0.7339.51 Mobile Safari/537.36',
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_1 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
}
/** How much of the page lies under the system's bars: Android's three buttons, an iPhone's line for gestures. */
export const bars = { android: { top: 24, bottom: 48 }, ios: { top: 47, bottom: 34 } }
export const size = { width: 360, height: 740 }

const types: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
}

/** Android runs the methods of all plugins on one thread. These hold it until they are done. */
const holdThread = Object.entries(pluginEdits).flatMap(([file, edit]) =>
  /while \(\w+\.isAlive\(\)\)/.test(edit(readFileSync(file, 'utf8')))
    ? ['CapacitorSQLite.getFromHTTPRequest']
    : [],
)

/**
 * The release build on a phone without a phone: its files in a Chromium page, with Capacitor's own bridge script, and
 * this class in place of the native side. It can't show what lies in native code alone.
 */
export class Phone {
  readonly isIos: boolean
  /** What the app has stored. It survives `start`. */
  readonly stored = new Map<string, string>()
  readonly files = new Map<string, Buffer>()
  /** What the user has permitted. */
  readonly permitted = new Set<string>()
  readonly state = {
    isSplashGone: false,
    hasExited: false,
    shared: undefined as { url?: string; file?: Buffer } | undefined,
    isDownloading: false,
    /** Downloads of plugins wait for it. */
    network: Promise.resolve(),
    /** The system's questions wait for it. */
    user: Promise.resolve(),
  }
  /** Uncaught errors in the page, and calls that the phone's plugins don't know. */
  readonly faults: string[] = []
  page!: Page
  /** The page that the in-app browser shows over the app. */
  inApp?: Page
  closeDatabases = () => {}

  private context?: BrowserContext
  private plugins: Plugins = {}
  private readonly listeners = new Map<string, { pluginId: string; event: unknown }>()
  private waiting: { pluginId: string; event: string; data: unknown }[] = []
  private thread: Promise<unknown> = Promise.resolve()
  private server?: Server

  constructor(
    readonly system: System,
    readonly broker: Broker,
    private readonly browser: Browser,
    private readonly build: string,
  ) {
    this.isIos = system === 'ios'
  }

  /** Starts the app on the fixed day, also again: with `push` by a tap on that message's notification. */
  async start({ push }: { push?: Push } = {}) {
    await this.context?.close()
    this.closeDatabases()
    await this.broker.cause('clock', { time: fixedDay })
    this.plugins = await pluginsOf(this)
    this.listeners.clear()
    this.thread = Promise.resolve()
    this.waiting = push
      ? [{ pluginId: 'FirebaseMessaging', event: 'notificationActionPerformed', data: this.tapped(push) }]
      : []
    this.state.isSplashGone = false
    this.context = await this.browser.newContext({
      viewport: size,
      hasTouch: true,
      isMobile: true,
      timezoneId: 'Asia/Kolkata',
      userAgent: agents[this.system],
    })
    await this.context.addInitScript(shiftDate, indianMoment(fixedDay) - Date.now())
    this.page = await this.context.newPage()
    this.page.setDefaultTimeout(15_000)
    const endTour = this.page.getByRole('button', { name: 'End tour' })
    // A tour can end by itself first, for example when a notification opens another screen.
    await this.page.addLocatorHandler(endTour, () => endTour.click({ timeout: 1000 }).catch(() => {}))
    this.page.on('pageerror', (error) => this.faults.push(error.stack ?? error.message))
    await this.page.exposeBinding('toNative', (_, text: string) => this.receive(JSON.parse(text) as Call))
    await this.page.exposeBinding('missesMethod', (_, message: string) => this.faults.push(message))
    await this.page.addInitScript(prepare, { isIos: this.isIos, ...bars[this.system] })
    await this.page.goto(await this.address())
  }

  /** A new phone: the app has stored nothing yet. */
  async wipe() {
    await this.context?.close()
    this.closeDatabases()
    this.stored.clear()
    this.files.clear()
    this.permitted.clear()
  }

  async end() {
    await this.context?.close()
    this.server?.close()
  }

  /** The hardware back key. A page over the app gets it first. */
  async back() {
    if (this.inApp && !this.inApp.isClosed()) return this.inApp.close()
    await this.fire('App', 'backButton', { canGoBack: false })
  }

  /** The user taps the notification of a message. */
  tap = (push: Push) => this.fire('FirebaseMessaging', 'notificationActionPerformed', this.tapped(push))

  /** Android has drawn the notification itself and hands over its data only. */
  private tapped = ({ id, data, ...texts }: Push) => ({
    actionId: 'tap',
    notification: this.isIos ? { id, data, ...texts } : { id, data },
  })

  /** An event of a plugin. One that brings data waits for its first listener. */
  async fire(pluginId: string, event: string, data?: unknown) {
    const heard = [...this.listeners].filter(([, each]) => each.pluginId === pluginId && each.event === event)
    if (!heard.length && data) this.waiting.push({ pluginId, event, data })
    for (const [callbackId] of heard) await this.tell(callbackId, pluginId, data)
  }

  private tell = (callbackId: string, pluginId: string, data: unknown) =>
    this.answer({ save: true, callbackId, pluginId, methodName: 'addListener', success: true, data })

  private answer = (result: object) =>
    this.page
      .evaluate((text) => {
        const { androidBridge, Capacitor } = window as unknown as {
          androidBridge?: { onmessage(event: { data: string }): void }
          Capacitor: { fromNative(result: unknown): void }
        }
        if (androidBridge) androidBridge.onmessage({ data: text })
        else Capacitor.fromNative(JSON.parse(text))
      }, JSON.stringify(result))
      .catch(() => {}) // The page is gone.

  private receive(call: Call) {
    this.thread = this.thread.then(() =>
      call.type === 'cordova' ? void this.callOlder(call) : this.call(call),
    )
  }

  private call({ callbackId, pluginId = '', methodName = '', options = {} }: Call) {
    if (!pluginId) return
    if (methodName === 'addListener') {
      this.listeners.set(callbackId, { pluginId, event: options.eventName })
      const isMine = (each: { pluginId: string; event: string }) =>
        each.pluginId === pluginId && each.event === options.eventName
      const kept = this.waiting.filter(isMine)
      this.waiting = this.waiting.filter((each) => !isMine(each))
      return kept.forEach(({ data }) => void this.tell(callbackId, pluginId, data))
    }
    if (methodName === 'removeListener') return void this.listeners.delete(String(options.callbackId))
    const name = `${pluginId}.${methodName}`
    const method = this.plugins[pluginId]?.[methodName] as ((options: unknown) => unknown) | undefined
    if (!method) this.faults.push(`Nobody plays ${name}`)
    const done = Promise.resolve()
      .then(() => method?.(options))
      .then(
        (data) => ({ success: true, data: data ?? {} }),
        ({ message, code }: Error & { code?: string }) => ({ success: false, error: { message, code } }),
      )
      .then((result) => this.answer({ save: false, callbackId, pluginId, methodName, ...result }))
    return !this.isIos && holdThread.includes(name) ? done : undefined
  }

  /** Plugins of the older kind. */
  private callOlder({ service, action, actionArgs, callbackId }: Call) {
    const answer: Answer = (value, keep = false, isGood = true) =>
      this.page
        .evaluate(
          ([id, isGood, value, keep]) => {
            const { cordova } = window as unknown as {
              cordova: { callbackFromNative(...args: unknown[]): void }
            }
            cordova.callbackFromNative(id, isGood, isGood ? 1 : 9, [value], keep)
          },
          [callbackId, isGood, value, keep] as const,
        )
        .catch(() => {})
    const args = (typeof actionArgs === 'string' ? JSON.parse(actionArgs) : (actionArgs ?? [])) as unknown[]
    const older: Record<string, () => unknown> = {
      'File.requestAllPaths': () =>
        answer({ cacheDirectory: 'file:///cache/', dataDirectory: 'file:///data/' }),
      'networkinterface.getWiFiIPAddress': () => answer({ ip: '192.168.1.7', subnet: '255.255.255.0' }),
      'networkinterface.getCarrierIPAddress': () => answer({ ip: '10.1.1.7', subnet: '255.255.255.0' }),
      'InAppBrowser.open': () => this.openInApp(String(args[0]), answer),
      'InAppBrowser.close': () => this.inApp?.close(),
      // While the page loads there is no answer at all.
      'InAppBrowser.injectScriptCode': () =>
        this.inApp?.evaluate(String(args[0])).then(
          (value) => answer([value ?? null]),
          () => {},
        ),
    }
    const name = `${service}.${action}`
    if (older[name]) return older[name]()
    this.faults.push(`Nobody plays ${name}`)
    return answer('not played', false, false)
  }

  private async openInApp(url: string, answer: Answer) {
    const page = await this.context!.newPage()
    page.on('load', () => void answer({ type: 'loadstop', url: page.url() }, true))
    page.once('close', () => void answer({ type: 'exit' }, true))
    await answer('', true)
    await page.goto(url, { waitUntil: 'commit' }).catch(() => {})
    // Not earlier: Chromium may never finish closing a page that has only begun to navigate.
    this.inApp = page
  }

  /** Serves the app's files as the native side does: its scripts come before the page's own. */
  private async address() {
    if (!this.server) {
      const pages = new Map<string, Buffer | string>()
      const origin = () => `http://localhost:${(this.server!.address() as AddressInfo).port}`
      this.server = createServer((request, response) => {
        const path = new URL(request.url ?? '/', 'http://localhost').pathname
        const asked = join(this.build, path)
        const isFile = statSync(asked, { throwIfNoEntry: false })?.isFile()
        const file = isFile ? asked : join(this.build, 'index.html')
        if (!pages.has(file)) {
          const content = readFileSync(file)
          const scripts = () =>
            `<head><script>${nativeScripts(this.system, origin()).replaceAll('</script>', '<\\/script>')}</script>`
          pages.set(file, extname(file) === '.html' ? String(content).replace('<head>', scripts) : content)
        }
        response.writeHead(200, { 'content-type': types[extname(file)] ?? 'application/octet-stream' })
        response.end(pages.get(file))
      })
      await new Promise<void>((resolve) => this.server!.listen(0, '127.0.0.1', resolve))
    }
    return `http://localhost:${(this.server.address() as AddressInfo).port}`
  }
}

/** Runs in the page before everything else. */
function prepare({ isIos, top, bottom }: { isIos: boolean; top: number; bottom: number }) {
  const own = window as unknown as {
    toNative(text: string): void
    missesMethod(message: string): void
    Error: ErrorConstructor
    webkit?: object
    androidBridge?: object
  }
  if (window !== window.top) return
  const postMessage = (message: unknown) =>
    own.toNative(typeof message === 'string' ? message : JSON.stringify(message))
  if (isIos) own.webkit = { messageHandlers: { bridge: { postMessage } } }
  else own.androidBridge = { postMessage }
  // The oldest web views that the app still runs in lack these.
  for (const name of ['at', 'findLast', 'toSorted', 'toReversed', 'toSpliced'])
    delete (Array.prototype as unknown as Record<string, unknown>)[name]
  delete (Object as Partial<ObjectConstructor>).hasOwn
  // Capacitor's answer to an unknown plugin or method, which the app may take for a missing feature of the phone.
  own.Error = new Proxy(Error, {
    construct(error, args: [string?], made) {
      if (/ is not implemented on /.test(args[0] ?? '')) own.missesMethod(args[0]!)
      return Reflect.construct(error, args, made) as object
    },
  })
  document.addEventListener('DOMContentLoaded', () => {
    document.documentElement.style.setProperty('--safe-area-inset-top', `${top}px`)
    document.documentElement.style.setProperty('--safe-area-inset-bottom', `${bottom}px`)
  })
}
