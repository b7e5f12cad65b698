import { toastservice } from '@/core/dialogs'

/** Answers why it can't go on; nothing when it has done its work. */
type Attempt = () => Promise<string | undefined | void>

/** Makes a gate for the buttons of a screen: two quick taps are one, and a refusal is told. */
export function oneAtATime(tell: (reason: string) => void = (reason) => toastservice.showAtBottom(reason)) {
  let isRunning = false
  return async (attempt: Attempt) => {
    if (isRunning) return
    isRunning = true
    try {
      const reason = await attempt()
      if (reason) tell(reason)
    } finally {
      isRunning = false
    }
  }
}
