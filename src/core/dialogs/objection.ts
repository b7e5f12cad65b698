import * as toastservice from './toast-service'

/**
 * Returns the `passes` of one form, which says whether it may go on. An objection or a refusal is shown until the user
 * taps it away or tries again, so that it neither piles up nor stands over the confirmation of the corrected order.
 */
export function objections() {
  let standing = ''
  return (
    objection: string | undefined,
    show: (message: string) => unknown = toastservice.showWithButton,
  ) => {
    if (standing) toastservice.withdraw(standing)
    standing = objection ?? ''
    if (objection) show(objection)
    return !objection
  }
}

/** Shared by the forms that have none of their own. */
export const passes = objections()
