import { d } from '@/core/state'
import { push } from '@/platform/push'

/** The phone's id with the push service goes out with logins and orders. */
export async function notificationPluginInitialize() {
  d.fcmRegKey = await push.register()
}
