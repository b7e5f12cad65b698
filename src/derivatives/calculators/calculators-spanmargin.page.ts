import { Screen } from '@/core/screen'
import { go } from '@/ui/stack'

/** The way into the margin calculator, whose search shows the margins. */
export class CalculatorsSpanmarginPage extends Screen {
  showLookUp() {
    go('calculator-lookup', { kind: 'SPANMARGIN' })
  }
}
