import { route } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    /** `canReturn`: the screen below is a login too, so the back key leads there instead of out of the app. */
    signin: { canReturn?: boolean }
  }
}

route('signin', () => import('./signin.page.vue'))
