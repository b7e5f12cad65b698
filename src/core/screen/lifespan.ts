type End = () => void

/**
 * Keeps what a screen has begun and ends it in time: what began before the first visit ends with the screen,
 * the rest when the screen is left.
 */
export class Lifespan {
  phase: 'created' | 'shown' | 'left' | 'gone' = 'created'
  private readonly untilGone = new Set<End>()
  private readonly untilLeft = new Set<End>()

  /**
   * Begins something, unless the screen has been left: then a late answer must not wake it up.
   * The answer ends it early.
   */
  begin(start: () => End): End {
    if (this.phase === 'left' || this.phase === 'gone') return () => {}
    const ends = this.phase === 'created' ? this.untilGone : this.untilLeft
    const stop = start()
    const end = () => {
      if (ends.delete(end)) stop()
    }
    ends.add(end)
    return end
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
