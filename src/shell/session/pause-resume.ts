import { g } from '@/core/state'
import { lifecycle } from '@/platform/lifecycle'
import { renewScripMaster } from '../initialize/scrip-database'
import { checkSessionOnAppResume } from './session-check'

/** Publishes the app's pause and resume, which the sockets follow. Subscribes only once per run. */
export function StartPauseResume() {
  if (g.isPauseResumeSubscribe) return
  g.isPauseResumeSubscribe = true
  lifecycle.onPause(() => setTimeout(() => g.pubsub.publish('APPSUSPEND'), 500))
  lifecycle.onResume(() =>
    setTimeout(() => {
      g.pubsub.publish('APPRESUME')
      checkSessionOnAppResume().catch(() => undefined)
      renewScripMaster()
    }, 500),
  )
}
