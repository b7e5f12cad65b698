import { shallowRef, watch } from 'vue'
import { useInView } from '../lists/list-item'

/**
 * A live price for a row of a list. Out of sight the row holds a copy of it, so that new prices don't re-render the row.
 * The copy has no tint, which would never end.
 */
export function useSeenPrice<Price extends object>(live: () => Price) {
  const isInView = useInView()
  const price = shallowRef(live())
  watch(
    [live, () => isInView.value],
    ([now, isSeen]) => (price.value = isSeen ? now : { ...now, BGChangeCSS: 'nochange-bg' }),
    { immediate: true },
  )
  return price
}
