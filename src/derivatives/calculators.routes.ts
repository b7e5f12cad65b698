import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'
import type { PickedContract } from './calculators/contract-days'

declare module '@/ui/stack/routes' {
  interface Screens {
    calculators: NoParams
    'calculators-optionvalue': NoParams
    'calculators-fairvalue': NoParams
    'calculators-spanmargin': NoParams
    /** Hands the picked contract back to the calculator, or shows its margin. */
    'calculator-lookup': { kind: 'OPTION' | 'FUTURE' | 'SPANMARGIN' }
  }
}

route('calculators', () => import('./calculators/calculators-main.page.vue'))
route('calculators-optionvalue', () => import('./calculators/calculators-optionvalue.page.vue'))
route('calculators-fairvalue', () => import('./calculators/calculators-fairvalue.page.vue'))
route('calculators-spanmargin', () => import('./calculators/calculators-spanmargin.page.vue'))
route('calculator-lookup', () => import('./calculators/calculator-lookup.page.vue'), 'needsRecord')

// Both take the contract that was picked in the search, when they are returned to.
export const optionValueCalculator = handover<'calculators-optionvalue', PickedContract>(
  'calculators-optionvalue',
)
export const fairValueCalculator = handover<'calculators-fairvalue', PickedContract>('calculators-fairvalue')
