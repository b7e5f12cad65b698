import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    scripinfo: NoParams
  }
}

route('scripinfo', later('Quote'))
