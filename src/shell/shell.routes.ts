import { handover } from '@/core/browser'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    initialize: { isUnderWay?: boolean }
    'certificate-issue': NoParams
    errornetwork: NoParams
  }
}

route('initialize', () => import('./initialize/initialize.page.vue'))
route('certificate-issue', () => import('./errors/certificate-issue.page.vue'))
route('errornetwork', () => import('./errors/network-error.page.vue'))

/** Takes whether this is a test build, whose retry goes through the choice of a server. */
export const networkErrorScreen = handover<'errornetwork', boolean>('errornetwork')
