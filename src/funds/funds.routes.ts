import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    fundsmain: NoParams
    fundsadd: NoParams
    edissummary: NoParams
  }
}

route('fundsmain', later('Funds'))
route('fundsadd', later('Add funds'))
route('edissummary', later('Authorise holdings'))
