/*
 * Lists the calculators as a fixed menu and opens the one that is tapped. Each entry carries its
 * own route, so showMenu needs no case per calculator.
 */
import { Screen } from '@/core/screen'
import { go } from '@/ui/stack'

interface Calculator {
  displayName: string
  menuDescription: string
  iconUrl: 'option' | 'fairvalue' | 'margin'
  /**
   * The union ties an entry to these three names, so a new calculator needs its route added here
   * as well as an entry in the menu.
   */
  route: 'calculators-optionvalue' | 'calculators-fairvalue' | 'calculators-spanmargin'
}

const menu: readonly Calculator[] = [
  {
    displayName: 'Option Value',
    menuDescription: 'What a call or a put is worth, with its greeks',
    iconUrl: 'option',
    route: 'calculators-optionvalue',
  },
  {
    displayName: 'Fair Value',
    menuDescription: 'What a future should cost until it expires',
    iconUrl: 'fairvalue',
    route: 'calculators-fairvalue',
  },
  {
    displayName: 'Span Margin',
    menuDescription: 'The margin to buy or sell one lot of a contract',
    iconUrl: 'margin',
    route: 'calculators-spanmargin',
  },
]

export class CalculatorsMainPage extends Screen {
  readonly menu = menu

  showMenu({ route }: Calculator) {
    go(route)
  }
}
