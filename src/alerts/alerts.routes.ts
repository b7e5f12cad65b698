import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    managealerts: NoParams
    setalerts: NoParams
    'alert-lookup': NoParams
  }
}

route('managealerts', later('Price alerts'))
route('setalerts', later('Price alert'))
route('alert-lookup', later('Price alert'))
