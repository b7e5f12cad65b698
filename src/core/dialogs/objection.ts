import { current } from '@/ui/stack'
import * as toastservice from './toast-service'

/** The latest objection on each screen, by the screen's name. */
const standing = new Map<string | undefined, string>()

/**
 * Returns whether the form on the current screen may go on. An objection is shown until the user taps it away or tries
 * again, so that it neither piles up nor stands over the confirmation of the corrected order. The objections of other
 * screens stay.
 */
export function passes(
  objection: string | undefined,
  show: (message: string) => unknown = toastservice.showWithButton,
) {
  const screen = current.value?.name
  const earlier = standing.get(screen)
  if (earlier) toastservice.withdraw(earlier)
  standing.set(screen, objection ?? '')
  if (objection) show(objection)
  return !objection
}
