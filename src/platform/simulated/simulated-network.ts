/**
 * The simulated device's network. While it is offline, new requests and web sockets fail and open ones break, as on a
 * phone. It wraps the browser's globals, so it must run before any library that captures them.
 */
import { onPhone } from '../runtime'
import { onSignal, simulated } from './simulated-device'

/** The app's own files stay available offline, because a phone has them installed. */
const isOwnFile = (url: string) => {
  const { protocol, origin, pathname } = new URL(url, location.href)
  const files = `${import.meta.env.BASE_URL}assets/`
  return (
    protocol === 'data:' || protocol === 'blob:' || (origin === location.origin && pathname.startsWith(files))
  )
}
const isCut = (url: string) => !simulated.online && !isOwnFile(url)

function cutFetch() {
  const original = window.fetch.bind(window)
  const loss = () => new TypeError('Failed to fetch')
  let cutter = new AbortController()
  onSignal('network', (online) => {
    if (online) cutter = new AbortController()
    else cutter.abort(loss())
  })
  window.fetch = (input, init) => {
    const url = input instanceof Request ? input.url : String(input)
    if (isCut(url)) return Promise.reject(loss())
    const own = init?.signal ?? (input instanceof Request ? input.signal : undefined)
    // By hand, because older engines can't join signals.
    const stop = new AbortController()
    for (const signal of [own, cutter.signal]) {
      signal?.addEventListener('abort', () => stop.abort(signal.reason))
      if (signal?.aborted) stop.abort(signal.reason)
    }
    return original(input, isOwnFile(url) ? init : { ...init, signal: stop.signal })
  }
}

function cutRequests() {
  class CutRequest extends XMLHttpRequest {
    private address = ''

    override open(method: string, url: string | URL, ...rest: [boolean?, string?, string?]) {
      this.address = String(url)
      super.open(method, url, rest[0] ?? true, rest[1], rest[2])
    }

    override send(body?: Document | XMLHttpRequestBodyInit | null) {
      const end = onSignal('network', (online) => !online && this.break())
      this.addEventListener('loadend', end)
      super.send(body)
      if (isCut(this.address)) setTimeout(() => this.break())
    }

    private break() {
      if (isOwnFile(this.address)) return
      // A broken request must fire "error" only, so suppress the "abort" event that aborting causes.
      this.addEventListener('abort', (event) => event.stopImmediatePropagation(), {
        capture: true,
        once: true,
      })
      this.abort()
      this.dispatchEvent(new ProgressEvent('error'))
    }
  }
  window.XMLHttpRequest = CutRequest
}

function cutSockets() {
  class CutSocket extends WebSocket {
    private broken = false

    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols)
      // Registered first, so that it can suppress the clean "close" event of a socket that was broken on purpose.
      this.addEventListener('close', (event) => {
        end()
        if (this.broken && event.isTrusted) event.stopImmediatePropagation()
      })
      const end = onSignal('network', (online) => !online && this.break())
      // Closing a socket that isn't open yet makes it fail by itself.
      if (isCut(String(url))) this.close()
    }

    private break() {
      const wasOpen = this.readyState === WebSocket.OPEN
      this.close()
      if (!wasOpen) return
      this.broken = true
      this.dispatchEvent(new Event('error'))
      this.dispatchEvent(new CloseEvent('close', { code: 1006, wasClean: false }))
    }
  }
  window.WebSocket = CutSocket
}

if (!onPhone && typeof window !== 'undefined') {
  cutFetch()
  cutRequests()
  cutSockets()
}
