/** Waits for `work`, or resolves with undefined after the time limit. The work is not cancelled. */
export const atMost = <T>(milliseconds: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds, undefined))])
