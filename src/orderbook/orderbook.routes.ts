import { laterTab } from '@/shell/public/later-tab'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    transaction: NoParams
  }
}

route('transaction', laterTab('Orders', 3))
