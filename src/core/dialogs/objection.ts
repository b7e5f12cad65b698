import * as toastservice from './toast-service'

let standing: ReturnType<typeof toastservice.showWithButton>

/**
 * Returns whether a form may go on. An objection is shown until the user taps it away or tries again, so that it neither
 * piles up nor stands over the confirmation of the corrected order.
 */
export function passes(objection: string | undefined) {
  void standing?.close().catch(() => undefined)
  standing = objection ? toastservice.showWithButton(objection) : undefined
  return !objection
}
