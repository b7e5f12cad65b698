import { laterTab } from '@/shell/public/later-tab'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    marketmain: NoParams
  }
}

route('marketmain', laterTab('Markets', 2))
