/**
 * The phone that a browser plays. What a browser can't do, or what a test must be able to cause, is done here by hand:
 * `phone.offline()`, `phone.finger('refuse')` … from the console, or from a test with `page.evaluate`.
 */
import { onPhone } from './runtime'

/** What the played phone tells the services of this folder. */
interface Signals {
  network: boolean
}
type Listener<T> = (value: T) => void

const listeners = new Map<string, Set<Listener<never>>>()

/** Hears one of the played phone's signals; the answer ends that. */
export function onSignal<Name extends keyof Signals>(
  name: Name,
  listener: Listener<Signals[Name]>,
): () => void {
  const heard = listeners.get(name) ?? new Set()
  listeners.set(name, heard.add(listener))
  return () => void heard.delete(listener)
}

function tell<Name extends keyof Signals>(name: Name, value: Signals[Name]) {
  for (const listener of [...(listeners.get(name) ?? [])]) (listener as Listener<Signals[Name]>)(value)
}

export const played = { online: true }

export const phone = {
  /** The network goes away: open requests and sockets break, new ones fail. */
  offline() {
    played.online = false
    tell('network', false)
  },
  /** The network is back. */
  online() {
    played.online = true
    tell('network', true)
  },
}

declare global {
  interface Window {
    /** Only in a browser that plays a phone. */
    phone?: typeof phone
  }
}

if (!onPhone && typeof window !== 'undefined') window.phone = phone
