import { computed, onScopeDispose } from 'vue'
import type { Listed } from '../lists/paged'
import type { Loaded } from '../states/loaded'

/** A list that is loaded page by page, as far as a search in it needs it. */
export type Searched = Omit<Listed<unknown>, 'id' | 'shown' | 'isEmpty'>

/** The same for a list that comes in one piece. `load` repeats a load that has failed. */
export const searchedOf = ({ state, data }: Loaded<unknown>, load: Searched['load']): Searched => ({
  hasMore: false,
  isLoaded: !!data,
  isLoading: state === 'loading',
  failed: state === 'failed' ? 'first' : undefined,
  load,
  more: async () => {},
})

/**
 * What a search has found, for `PagedList`. The match may be on any page of the searched list, so it is read on while
 * nothing is found or the end of what is found comes near. Without a list there is nothing but the matches.
 */
export function searchOn<Row>(
  id: Listed<Row>['id'],
  matches: () => readonly Row[],
  list: () => Searched | undefined,
): Listed<Row> {
  const hasMore = computed(() => Boolean(list()?.hasMore && !list()!.failed))
  let isOver = false
  onScopeDispose(() => (isOver = true))

  /** Loads pages until there is one more match. While there is none, `PagedList` itself asks again after each page. */
  async function more() {
    const before = matches().length
    do await list()?.more()
    while (before && matches().length === before && hasMore.value && !isOver)
  }

  return {
    id,
    more,
    load: async () => list()?.load(),
    get shown() {
      return matches()
    },
    get hasMore() {
      return hasMore.value
    },
    get isLoaded() {
      return list()?.isLoaded ?? true
    },
    get isLoading() {
      return list()?.isLoading ?? false
    },
    get failed() {
      return list()?.failed
    },
    /** During a reload the last answer stands. */
    get isEmpty() {
      return this.isLoaded && !this.hasMore && !this.failed && !this.shown.length
    },
  }
}
