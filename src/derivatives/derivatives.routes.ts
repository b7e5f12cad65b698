import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'advance-chart-iq': NoParams
    'option-chain': NoParams
  }
}

route('advance-chart-iq', later('Chart'))
route('option-chain', later('Option chain'))
