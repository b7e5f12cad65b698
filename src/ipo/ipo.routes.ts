import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'ipo-main': NoParams
    'nfo-main': NoParams
    'ofs-main': NoParams
  }
}

route('ipo-main', later('IPO'))
route('nfo-main', later('NFO'))
route('ofs-main', later('OFS'))
