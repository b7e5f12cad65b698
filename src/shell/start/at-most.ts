/** Waits for work, but not longer than this; the work itself goes on. Nothing when the time was over. */
export const atMost = <T>(milliseconds: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds, undefined))])
