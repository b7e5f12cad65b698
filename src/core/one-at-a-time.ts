import { toastservice } from '@/core/dialogs'
import { objections } from '@/core/dialogs/objection'

/** Returns the reason why it could not be done, or nothing on success. */
type Attempt = () => Promise<string | undefined | void>

/**
 * Returns a function that runs one attempt at a time and ignores calls made meanwhile, so that a double tap acts once.
 * The reason that an attempt returns goes to `showReason`, by default a toast.
 */
export function oneAtATime(
  showReason: (reason: string) => void = (reason) => toastservice.showAtBottom(reason),
) {
  const passes = objections()
  let isRunning = false
  return async (attempt: Attempt) => {
    if (isRunning) return
    isRunning = true
    passes(undefined)
    try {
      const reason = await attempt()
      if (reason) passes(reason, showReason)
    } finally {
      isRunning = false
    }
  }
}
