import { logError } from '@/core/log'
import { d, g } from '@/core/state'
import { splashGone } from '@/platform/app'
import { lifecycle } from '@/platform/lifecycle'
import { push, type PushCategory } from '@/platform/push'
import { phoneKind } from '@/platform/runtime'

/** The button under a recommendation, on iOS. The sender names the category. */
const categories: PushCategory[] = ['BUY', 'SELL', 'TRADE'].map((title) => ({
  id: `${title.toLowerCase()}call`,
  buttons: [{ id: 'yes', title }],
}))

let isListening = false

// Android pauses the app under each of its questions. One may be open before the phone is to be registered.
let isPaused = false
lifecycle.onPause(() => (isPaused = true))
lifecycle.onResume(() => (isPaused = false))

/** Hears push messages from the start, because a tapped one may have started the app, and registers the phone. */
export async function notificationPluginInitialize() {
  if (isListening) return
  isListening = true
  push.onMessage((message) => {
    import('../push/received')
      .then(({ receivePush }) => receivePush(message))
      .catch((error: unknown) => logError('PushNotificationService', 'notification', error))
  })
  if (!(await mayNotify())) return
  // It goes out with logins and orders.
  d.fcmRegKey = await push.register(categories)
  for (const topic of ['all', phoneKind]) void push.subscribe(topic).catch(() => undefined)
}

/**
 * Android asks the user a little later, when the first screen is there and the user is free. It would drop the question
 * while another is open, and close the finger's dialog for it. An iPhone registers whatever the answer is.
 */
async function mayNotify() {
  if (phoneKind === 'ios') {
    await push.ask().catch(() => false)
    return true
  }
  if (await push.allowed()) return true
  await splashGone
  do await new Promise((resolve) => setTimeout(resolve, 5000))
  while (isPaused || g.isKeyBoardOpen)
  return push.ask()
}
