import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    verify2fa: NoParams
  }
}

route('verify2fa', () => import('./verify2fa.page.vue'), 'needsRecord')
