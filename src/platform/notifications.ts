import { askInPanel } from './simulated-panel'
import { plugin, pluginEvent } from './plugin'
import { onPhone } from './runtime'

/** A notification that the app itself puts into the phone's list. */
export interface LocalNotification {
  /** A later one with the same number takes its place. */
  id: number
  title: string
  text: string
  data?: Record<string, unknown>
}

export interface Notifications {
  show(notification: LocalNotification): Promise<void>
  /** The user tapped one of them. */
  onTap(listener: (notification: LocalNotification) => void): () => void
}

const load = () => import('@capacitor/local-notifications')

const phoneNotifications: Notifications = {
  show: ({ id, title, text, data }) =>
    plugin(load, async ({ LocalNotifications }) => {
      await LocalNotifications.schedule({ notifications: [{ id, title, body: text, extra: data }] })
    }),
  onTap: (listener) =>
    pluginEvent(load, ({ LocalNotifications }) =>
      LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) => {
        const { id, title, body, extra } = notification
        listener({ id, title, text: body, data: extra as LocalNotification['data'] })
      }),
    ),
}

const tapped = new Set<(notification: LocalNotification) => void>()
const simulatedNotifications: Notifications = {
  async show(notification) {
    const panel = askInPanel(notification.title, notification.text, { open: 'Open', leave: 'Close' })
    void panel.answer.then((answer) => {
      if (answer === 'open') tapped.forEach((listener) => listener(notification))
    })
  },
  onTap(listener) {
    tapped.add(listener)
    return () => void tapped.delete(listener)
  },
}

export const notifications: Notifications = onPhone ? phoneNotifications : simulatedNotifications
