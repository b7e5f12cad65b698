import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    indexview: NoParams
    indexviewdetails: NoParams
  }
}

route('indexview', later('Indices'))
route('indexviewdetails', later('Index'))
