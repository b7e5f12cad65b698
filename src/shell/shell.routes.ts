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
