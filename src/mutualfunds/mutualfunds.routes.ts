import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    mfschemeinfo: NoParams
    'mf-mandate': NoParams
  }
}

route('mfschemeinfo', later('Fund'))
route('mf-mandate', later('Mutual fund mandates'))
