/*
 * Holds the choice of a default market segment for the settings screen. The options come from the
 * user's exchanges when the object is created, while the stored choice arrives later through
 * `load`.
 */
import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import type { Option } from '@/ui/components'

const key = () => `${c.LOCAL_STORAGE_DEFAULT_SEGMENT}_${g.User.userId}`

function getExchange(): Option<number>[] {
  const segments = g.User.exchangesList.map((name) => clsTradingMethod.getMktSegFromApiExchangeName(name))
  // Exchange names that share a segment give one option, and a segment without a description gives
  // none.
  return [...new Set(segments)]
    .map((value) => ({ value, text: clsTradingMethod.getExchangeNameDesc(value) }))
    .filter(({ text }) => text)
}

/** The user's default segment. It is kept on the phone: the preferences of orders have a field of their own. */
export class SegmentChoice extends Model {
  readonly exchangeAllowedArry = getExchange()
  chosen?: number
  isOpen = false

  /**
   * Also 'None' when the stored segment is no longer among the options.
   */
  get text() {
    return this.exchangeAllowedArry.find(({ value }) => value === this.chosen)?.text ?? 'None'
  }

  async load() {
    const stored = await LocalStorageService.getItem<number>(key())
    // `Number(null)` would be 0, a segment number instead of no choice.
    this.chosen = stored === null ? undefined : Number(stored)
  }

  setExchange(segment: number) {
    this.chosen = segment
    return LocalStorageService.setItem(key(), segment)
  }
}
