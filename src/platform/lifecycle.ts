import { pluginEvent } from './plugin'
import { onPhone } from './runtime'
import { onSignal } from './simulated/simulated-device'

/** Each listener hears its event until the answer is called. */
export interface Lifecycle {
  /** The app goes to the background. */
  onPause(listener: () => void): () => void
  onResume(listener: () => void): () => void
  /** The app is opened with a link, also with the one that started it. */
  onLink(listener: (url: string) => void): () => void
  /** The hardware back key. While someone listens the system does nothing of its own. */
  onBack(listener: () => void): () => void
}

const load = () => import('@capacitor/app')

const phoneLifecycle: Lifecycle = {
  onPause: (listener) => pluginEvent(load, ({ App }) => App.addListener('pause', listener)),
  onResume: (listener) => pluginEvent(load, ({ App }) => App.addListener('resume', listener)),
  // The system keeps the link that started the app until someone listens.
  onLink: (listener) =>
    pluginEvent(load, ({ App }) => App.addListener('appUrlOpen', ({ url }) => listener(url))),
  onBack: (listener) => pluginEvent(load, ({ App }) => App.addListener('backButton', () => listener())),
}

/** A page opened with "?data=…" stands for an app that was started with this link. */
let startLink = typeof location === 'undefined' || !location.search.includes('data=') ? '' : location.href

const simulatedLifecycle: Lifecycle = {
  onPause: (listener) => onSignal('pause', listener),
  onResume: (listener) => onSignal('resume', listener),
  onLink(listener) {
    const link = startLink
    startLink = ''
    if (link) queueMicrotask(() => listener(link))
    return onSignal('link', listener)
  },
  onBack: (listener) => onSignal('back', listener),
}

export const lifecycle: Lifecycle = onPhone ? phoneLifecycle : simulatedLifecycle
