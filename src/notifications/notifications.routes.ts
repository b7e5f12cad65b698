import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    recommendation: { orderNumber?: string }
    messages: NoParams
    marketnews: NoParams
  }
}

route('recommendation', later('Notifications'))
route('messages', () => import('./messages/messages.page.vue'))
route('marketnews', later('Market news'))
