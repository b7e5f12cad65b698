import { toastservice } from '@/core/dialogs'

/** Returns the reason why it could not be done, or nothing on success. */
type Attempt = () => Promise<string | undefined | void>

/**
 * Returns a function that runs one attempt at a time and ignores calls made meanwhile, so that a double tap acts once.
 * The reason that an attempt returns goes to `showReason`, by default a toast.
 */
export function oneAtATime(
  showReason: (reason: string) => void = (reason) => toastservice.showAtBottom(reason),
) {
  let isRunning = false
  let lastReason = ''
  return async (attempt: Attempt) => {
    if (isRunning) return
    isRunning = true
    if (lastReason) toastservice.withdraw(lastReason)
    lastReason = ''
    try {
      const reason = await attempt()
      if (!reason) return
      lastReason = reason
      showReason(reason)
    } finally {
      isRunning = false
    }
  }
}
