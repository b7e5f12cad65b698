import { backTo, replace } from '@/ui/stack'
import { stackBelow } from '@/ui/stack/moves'

/** Leaves the current screen for the funds home, which is not below it when a menu or a ticket has opened it. */
export function goToFundsMain() {
  if (stackBelow().some(({ name }) => name === 'fundsmain')) backTo('fundsmain')
  else replace('fundsmain')
}
