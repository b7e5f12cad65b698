export const ORDER_WINDOW_MS = 2000
export const TRADE_WINDOW_MS = 5000

/**
 * Gathers a burst of socket events into one reload. The first event opens the window, and the reload follows when it
 * ends, however many events came meanwhile.
 */
export class ReloadWindow {
  private endTimer?: () => void

  constructor(
    private readonly startTimer: (onEnd: () => void) => () => void,
    private readonly reload: () => unknown,
  ) {}

  noteEvent() {
    this.endTimer ??= this.startTimer(() => {
      this.endTimer = undefined
      this.reload()
    })
  }

  /** Drops the waiting reload. The next event opens a new window. */
  cancel() {
    this.endTimer?.()
    this.endTimer = undefined
  }
}
