let open: Promise<unknown> = Promise.resolve()

/** Notes that the system asks the user something until `answer` settles. */
export function asked<T>(answer: Promise<T>): Promise<T> {
  open = Promise.allSettled([open, answer])
  return answer
}

/**
 * Resolves when the user has answered what the system asks now. Android would drop another question, and would close the
 * finger's dialog for it.
 */
export const allAnswered = () => open
