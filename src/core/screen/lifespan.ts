import { g } from '@/core/state'

type End = () => void

/**
 * Tracks a screen's subscriptions and timers. Those started before the screen is first shown end when it is destroyed,
 * all others when it is left.
 */
export class Lifespan {
  phase: 'created' | 'shown' | 'left' | 'gone' = 'created'
  private readonly untilGone = new Set<End>()
  private readonly untilLeft = new Set<End>()

  /**
   * Runs `start` and returns a function that ends it early. Does nothing after the screen has been left, so that a late
   * response cannot start timers there.
   */
  begin(start: () => End): End {
    if (this.isAway) return () => {}
    const ends = this.phase === 'created' ? this.untilGone : this.untilLeft
    const stop = start()
    const end = () => {
      if (ends.delete(end)) stop()
    }
    ends.add(end)
    return end
  }

  /** Runs `work` later, unless the screen is left first. Returns a function that cancels it. */
  after(milliseconds: number, work: () => unknown): End {
    const end = this.begin(() => {
      const timer = setTimeout(() => {
        end()
        work()
      }, milliseconds)
      return () => clearTimeout(timer)
    })
    return end
  }

  /** As `after`, for what the user is to read first: the time starts over when the app returns from the background. */
  afterReading(milliseconds: number, work: () => unknown): End {
    const end = this.begin(() => {
      let timer: ReturnType<typeof setTimeout> | undefined
      const finish = () => {
        if (g.isPause) return
        end()
        work()
      }
      const startOver = () => {
        clearTimeout(timer)
        timer = setTimeout(finish, milliseconds)
      }
      startOver()
      g.pubsub.subscribe('APPRESUME', startOver)
      return () => {
        clearTimeout(timer)
        g.pubsub.unsubscribe('APPRESUME', startOver)
      }
    })
    return end
  }

  /** Another screen covers this one, or has replaced it. */
  get isAway() {
    return this.phase === 'left' || this.phase === 'gone'
  }

  enter() {
    this.phase = 'shown'
  }

  leave() {
    this.phase = 'left'
    this.untilLeft.forEach((end) => end())
  }

  finish() {
    this.leave()
    this.phase = 'gone'
    this.untilGone.forEach((end) => end())
  }
}
