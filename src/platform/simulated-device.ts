/**
 * The phone that a browser plays. What a browser can't do, and what a test must be able to cause, is done by hand:
 * `phone.offline()`, `phone.finger('refuse')` … from the console, or from a test through `page.evaluate`.
 */
import { closeTopPanel } from './simulated-panel'
import { onPhone } from './runtime'

/** A message of the push service, as its sender wrote it. */
export interface SimulatedPush {
  id?: string
  title?: string
  message?: string
  data?: Record<string, unknown>
  /** The button that was pressed on the notification, if one was. */
  action?: string
  /** False for a message that came while the app was in the background and was then tapped. */
  foreground?: boolean
}

/** What the simulated device tells the services of this folder. */
interface Signals {
  network: boolean
  pause: void
  resume: void
  back: void
  link: string
  push: SimulatedPush
  words: string
}
type Listener<T> = (value: T) => void

const listeners = new Map<keyof Signals, Set<Listener<never>>>()

/** Hears one of the simulated device's signals; the answer ends that. */
export function onSignal<Name extends keyof Signals>(
  name: Name,
  listener: Listener<Signals[Name]>,
): () => void {
  const hearing = listeners.get(name) ?? new Set()
  listeners.set(name, hearing.add(listener))
  return () => void hearing.delete(listener)
}

function tell<Name extends keyof Signals>(name: Name, value: Signals[Name]) {
  for (const listener of [...(listeners.get(name) ?? [])]) (listener as Listener<Signals[Name]>)(value)
}

/** The state of the simulated device, and what the app has asked of it. Tests read it as `phone.state`. */
export const simulated = {
  online: true,
  finger: 'ask' as 'ask' | 'accept' | 'refuse' | 'missing',
  position: undefined as { latitude: number; longitude: number } | undefined,
  /** Push topics that the app has subscribed. */
  topics: new Set<string>(),
  /** What the app has reported to the analytics service, newest last. */
  analytics: [] as { event: string; params?: Record<string, unknown> }[],
  crashUser: '',
  /** The app has ended itself. */
  exited: false,
}

export const phone = {
  state: simulated,

  /** The network goes away: requests and sockets break, new ones fail. */
  offline() {
    simulated.online = false
    tell('network', false)
  },
  online() {
    simulated.online = true
    tell('network', true)
  },

  /** The app goes to the background, and comes back. */
  pause: () => tell('pause', undefined),
  resume: () => tell('resume', undefined),

  /** The hardware back key. Like on a phone, what the system has drawn over the app takes it first. */
  back() {
    if (!closeTopPanel()) tell('back', undefined)
  },

  /** The app is opened with a link. */
  link: (url: string) => tell('link', url),

  /** A push message arrives. */
  push: (message: SimulatedPush) => tell('push', message),

  /** How the fingerprint sensor answers from now on: by a dialog, always yes, always no, or there is none. */
  finger(answer: typeof simulated.finger) {
    simulated.finger = answer
  },

  /** Where the phone is. */
  position(latitude: number, longitude: number) {
    simulated.position = { latitude, longitude }
  },

  /** Someone speaks to the phone while it listens. */
  say: (words: string) => tell('words', words),
}

declare global {
  interface Window {
    /** Only there in a browser that plays a phone. */
    phone?: typeof phone
  }
}

if (!onPhone && typeof window !== 'undefined') window.phone = phone
