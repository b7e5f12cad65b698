import { computed, watch } from 'vue'
import type { Paged } from '../lists/paged'

/** A list that is loaded page by page, as far as a search in it needs it. */
export type Searched = Pick<Paged<unknown>, 'hasMore' | 'isLoading' | 'failed' | 'more' | 'load'>

/** Fills any screen. */
const enough = 10

/**
 * Loads further pages of a list while the search in it has found little: the row may be on any of them. `found` is
 * undefined while nothing is searched for. Returns whether the list has pages left that can be loaded.
 */
export function searchOn(list: () => Searched | undefined, found: () => number | undefined) {
  const mayFindMore = computed(() => {
    const searched = list()
    return searched !== undefined && searched.hasMore && !searched.failed
  })
  watch(
    () => (found() ?? enough) < enough && mayFindMore.value && !list()!.isLoading && list(),
    (starved) => starved && starved.more(),
    { immediate: true },
  )
  return mayFindMore
}
