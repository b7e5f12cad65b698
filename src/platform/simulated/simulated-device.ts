/**
 * The simulated device, used in a browser. Events that a browser lacks, or that a test must cause, are triggered
 * through `phone`, from the console or with `page.evaluate`: `phone.offline()`, `phone.finger('refuse')` and so on.
 */
import { onPhone } from '../runtime'
import { closeTopPanel } from './simulated-panel'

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

/** The events that the simulated device sends to the services of this folder. */
interface Signals {
  network: boolean
  pause: void
  resume: void
  back: void
  link: string
  push: SimulatedPush
  words: string
  sms: string
  code: string
}
type Listener<T> = (value: T) => void

const listeners = new Map<keyof Signals, Set<Listener<never>>>()

/** Subscribes to an event of the simulated device. Returns a function that unsubscribes. */
export function onSignal<Name extends keyof Signals>(
  name: Name,
  listener: Listener<Signals[Name]>,
): () => void {
  const subscribers = listeners.get(name) ?? new Set()
  listeners.set(name, subscribers.add(listener))
  return () => void subscribers.delete(listener)
}

function emit<Name extends keyof Signals>(name: Name, value: Signals[Name]) {
  for (const listener of [...(listeners.get(name) ?? [])]) (listener as Listener<Signals[Name]>)(value)
}

/** The state of the simulated device, and what the app has asked of it. Tests read it as `phone.state`. */
export const simulated = {
  online: true,
  finger: 'ask' as 'ask' | 'accept' | 'refuse' | 'missing',
  position: undefined as { latitude: number; longitude: number } | undefined,
  /** Set it to false for a phone on which the user refuses notifications. */
  allowsPush: true,
  /** Set it to false for a phone on which the user refuses the camera. */
  allowsCamera: true,
  isCameraOn: false,
  /** Push topics that the app has subscribed. */
  topics: new Set<string>(),
  /** What the app has reported to the analytics service, newest last. */
  analytics: [] as { event: string; params?: Record<string, unknown> }[],
  crashUser: '',
  /** Set it to false for a phone on which no app takes a UPI link. */
  hasUpiApp: true,
  /** The app has called `exit`. */
  exited: false,
}

export const phone = {
  state: simulated,

  /** The network goes away: requests and sockets break, new ones fail. */
  offline() {
    simulated.online = false
    emit('network', false)
  },
  online() {
    simulated.online = true
    emit('network', true)
  },

  /** The app goes to the background, and comes back. */
  pause: () => emit('pause', undefined),
  resume: () => emit('resume', undefined),

  /** The hardware back key. As on a phone, a system dialog over the app gets it first. */
  back() {
    if (!closeTopPanel()) emit('back', undefined)
  },

  /** The app is opened with a link. */
  link: (url: string) => emit('link', url),

  /** A push message arrives. */
  push: (message: SimulatedPush) => emit('push', message),

  /** Sets the fingerprint sensor's behaviour: ask in a dialog, always accept, always refuse, or no sensor. */
  finger(answer: typeof simulated.finger) {
    simulated.finger = answer
  },

  /** Sets the device's position. */
  position(latitude: number, longitude: number) {
    simulated.position = { latitude, longitude }
  },

  /** Delivers spoken words to the speech recognition, if it is listening. */
  say: (words: string) => emit('words', words),

  /** A text message arrives, and the user lets the app read it. */
  sms: (text: string) => emit('sms', text),

  /** Holds a QR code with this text before the camera, if the app is scanning. */
  scan: (text: string) => emit('code', text),
}

declare global {
  interface Window {
    /** Defined only in a browser, and never in a release build. */
    phone?: typeof phone
  }
}

if (!onPhone && typeof window !== 'undefined') window.phone = phone
