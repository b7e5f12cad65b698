import { g } from '@/core/state'
import { lifecycle } from '@/platform/lifecycle'
import { checkSessionOnAppResume } from './session-check'

/** The sockets follow the app to the background and back. Once per run: logins after the first change nothing. */
export function StartPauseResume() {
  if (g.isPauseResumeSubscribe) return
  g.isPauseResumeSubscribe = true
  lifecycle.onPause(() => setTimeout(() => g.pubsub.publish('APPSUSPEND'), 500))
  lifecycle.onResume(() =>
    setTimeout(() => {
      g.pubsub.publish('APPRESUME')
      checkSessionOnAppResume().catch(() => undefined)
    }, 500),
  )
}
