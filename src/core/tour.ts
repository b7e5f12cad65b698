import { clsConstants } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

export interface TourHint {
  /** The id of the element that the hint points at. */
  id: string
  text: string
}

export interface TourOptions {
  /** Whether the screen is in view, has its elements and is not covered. If not, the tour stays due. */
  canStart(): boolean
  /** Called when a hint appears or the tour ends, for a screen that has to reveal what a hint points at. */
  onChange?(hint: TourHint | undefined): void
}

/**
 * A screen's guided tour, shown once per user and device. The screen calls `startUserJourney` when it has its content,
 * and `end` on leaving and on the back key.
 *
 *     readonly tour = new Tour('funds', hints, { canStart: () => this.lifespan.phase === 'shown' })
 *     <CoachMark v-if="tour.hint" v-bind="tour.hint" @next="tour.next" @end="tour.end" />
 */
export class Tour extends Model {
  /** The index of the current hint; undefined while the tour is not running. */
  private index?: number

  constructor(
    private readonly name: string,
    private readonly hints: readonly TourHint[],
    private readonly options: TourOptions,
  ) {
    super()
  }

  /** The props of `CoachMark`. */
  get hint() {
    const { index, hints } = this
    return index === undefined ? undefined : { ...hints[index]!, step: index + 1, of: hints.length }
  }

  async startUserJourney() {
    const key = `${clsConstants.LOCAL_STORAGE_USER_JOURNEY_DEMO}_${g.User.userId}`
    const seen = JSON.parse((await LocalStorageService.getItem<string>(key)) || '[]') as string[]
    // A biometric offer that is still due would open on top of the tour.
    if (seen.includes(this.name) || g.isFngStatus || !this.options.canStart()) return
    if (this.index === undefined) this.show(0)
    await LocalStorageService.setObject(key, [...seen, this.name])
    await LocalStorageService.remove(clsConstants.LOCAL_STORAGE_USER_JOURNEY_DEMO)
  }

  next() {
    const index = (this.index ?? 0) + 1
    this.show(index < this.hints.length ? index : undefined)
  }

  /** Returns true if the tour was running. */
  end() {
    if (this.index === undefined) return false
    this.show(undefined)
    return true
  }

  private show(index: number | undefined) {
    this.index = index
    this.options.onChange?.(this.hint)
  }
}
