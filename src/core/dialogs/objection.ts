import * as toastservice from './toast-service'

let standing = ''

/**
 * Returns whether a form may go on. An objection is shown until the user taps it away or tries again, so that it neither
 * piles up nor stands over the confirmation of the corrected order.
 */
export function passes(
  objection: string | undefined,
  show: (message: string) => unknown = toastservice.showWithButton,
) {
  if (standing) toastservice.withdraw(standing)
  standing = objection ?? ''
  if (objection) show(objection)
  return !objection
}
