import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    recommendation: { orderNumber?: string }
    messages: NoParams
    'in-app-notifications': NoParams
    marketnews: NoParams
  }
}

route('recommendation', () => import('./hub/recommendation.page.vue'))
route('in-app-notifications', () => import('./preferences/in-app-notifications.page.vue'))
route('messages', () => import('./messages/messages.page.vue'))
route('marketnews', later('Market news'))
