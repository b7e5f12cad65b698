import { handover } from '@/core/browser/handover'
import type { ProductFundsRow } from '@/services'
import { later, route, type NoParams } from '@/ui/stack'

/** The product to pay into, or an amount as text ("5000", "1,234.50"; "" for none). */
export type AddFundsParam = ProductFundsRow | string

declare module '@/ui/stack/routes' {
  interface Screens {
    fundsmain: NoParams
    fundsadd: NoParams
    edissummary: NoParams
  }
}

route('fundsmain', later('Funds'))
route('fundsadd', later('Add funds'))
route('edissummary', () => import('./depository/edis-permission.page.vue'))

export const addFundsScreen = handover<'fundsadd', AddFundsParam>('fundsadd')
