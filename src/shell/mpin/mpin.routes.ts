import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    mpinlogin: NoParams
    setmpin: { id?: string }
    changempin: NoParams
  }
}

route('mpinlogin', () => import('./mpinlogin.page.vue'))
route('setmpin', () => import('./setmpin.page.vue'))
route('changempin', () => import('./changempin.page.vue'))
