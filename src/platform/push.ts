import type { FirebaseMessagingPlugin } from '@capacitor-firebase/messaging'
import { splashGone } from './app'
import { nativePart, plugin, pluginEvent } from './plugin'
import { onPhone, phoneKind } from './runtime'
import { onSignal, simulated, type SimulatedPush } from './simulated/simulated-device'

export interface PushMessage {
  id: string
  /**
   * Android hands over only the data of a tapped notification: title and message are empty then, unless the sender
   * repeats them there.
   */
  title: string
  message: string
  data: Record<string, unknown>
  /** True when it came while the app was in front; false when its notification was tapped. */
  foreground: boolean
  /** The button of the notification that was pressed, "" for none. */
  action: string
}

/** Buttons under a notification; the sender names the category. */
export interface PushCategory {
  id: string
  buttons: { id: string; title: string }[]
}

export interface Push {
  /** The user allows notifications. */
  allowed(): Promise<boolean>
  /** Lets the system ask the user; true when notifications are allowed then. */
  ask(): Promise<boolean>
  /** Registers the phone with the push service; returns its registration id. */
  register(categories?: PushCategory[]): Promise<string>
  onMessage(listener: (message: PushMessage) => void): () => void
  subscribe(topic: string): Promise<void>
  unsubscribe(topic: string): Promise<void>
}

const load = nativePart<'FirebaseMessaging', FirebaseMessagingPlugin>('FirebaseMessaging')

type Received = { id?: string; title?: string; body?: string; data?: unknown }
const text = (value: unknown) => (typeof value === 'string' ? value : '')
function fromPhone({ id, title, body, data }: Received, foreground: boolean, action = ''): PushMessage {
  const fields = { ...Object(data) } as Record<string, unknown>
  return {
    id: id ?? '',
    title: title ?? text(fields.title),
    message: body ?? text(fields.message),
    data: fields,
    foreground,
    action: action === 'tap' ? '' : action,
  }
}

const phonePush: Push = {
  allowed: () =>
    plugin(
      load,
      async ({ FirebaseMessaging }) => (await FirebaseMessaging.checkPermissions()).receive === 'granted',
    ),
  ask: () =>
    plugin(load, async ({ FirebaseMessaging }) => {
      // The system's question would cover the opening picture.
      if ((await FirebaseMessaging.checkPermissions()).receive.startsWith('prompt')) await splashGone
      return (await FirebaseMessaging.requestPermissions()).receive === 'granted'
    }),
  async register(categories = []) {
    // Android shows no buttons that the sender only names; iOS takes them from the local notifications' register.
    if (phoneKind === 'ios' && categories.length > 0) {
      await plugin(
        () => import('@capacitor/local-notifications'),
        ({ LocalNotifications }) =>
          LocalNotifications.registerActionTypes({
            types: categories.map(({ id, buttons }) => ({
              id,
              actions: buttons.map((button) => ({ ...button, foreground: true })),
            })),
          }),
      )
    }
    return plugin(load, async ({ FirebaseMessaging }) => (await FirebaseMessaging.getToken()).token)
  },
  onMessage(listener) {
    const endReceived = pluginEvent(load, ({ FirebaseMessaging }) =>
      FirebaseMessaging.addListener('notificationReceived', ({ notification }) =>
        listener(fromPhone(notification, true)),
      ),
    )
    const endTapped = pluginEvent(load, ({ FirebaseMessaging }) =>
      FirebaseMessaging.addListener('notificationActionPerformed', ({ notification, actionId }) =>
        listener(fromPhone(notification, false, actionId)),
      ),
    )
    return () => {
      endReceived()
      endTapped()
    }
  },
  subscribe: (topic) =>
    plugin(load, ({ FirebaseMessaging }) => FirebaseMessaging.subscribeToTopic({ topic })),
  unsubscribe: (topic) =>
    plugin(load, ({ FirebaseMessaging }) => FirebaseMessaging.unsubscribeFromTopic({ topic })),
}

let last = 0
function fromSimulated({ id, title, message, data, action = '', foreground = true }: SimulatedPush) {
  const shown = foreground || phoneKind === 'ios' ? { title: title ?? '', body: message ?? '' } : {}
  return fromPhone({ id: id ?? `simulated-${++last}`, ...shown, data }, foreground, action)
}

const simulatedPush: Push = {
  allowed: async () => simulated.allowsPush,
  ask: async () => simulated.allowsPush,
  register: async () => 'simulated-device',
  onMessage: (listener) => onSignal('push', (message) => listener(fromSimulated(message))),
  subscribe: async (topic) => void simulated.topics.add(topic),
  unsubscribe: async (topic) => void simulated.topics.delete(topic),
}

export const push: Push = onPhone ? phonePush : simulatedPush
