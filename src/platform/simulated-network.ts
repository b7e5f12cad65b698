/**
 * The simulated device's line to the world. While it is cut, requests and web sockets fail here as they would on a phone,
 * whoever makes them; open ones break. To catch every socket this file has to run before the libraries that use them.
 */
import { onSignal, simulated } from './simulated-device'
import { onPhone } from './runtime'

/** On a phone the app's own files are on the phone. */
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
    const signal = own ? AbortSignal.any([own, cutter.signal]) : cutter.signal
    return original(input, isOwnFile(url) ? init : { ...init, signal })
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
      // A broken request ends with "error", an aborted one with "abort": only the first may be heard.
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
      // First to listen, so that the orderly end of a broken socket stays unheard.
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
