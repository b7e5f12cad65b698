import { shallowRef } from 'vue'

/** The second tap of a double tap comes within this time. */
export const doubleTapMilliseconds = 350

/**
 * For a page that opens with a button where the tapped one was: false until a double tap is over, whose second tap must
 * not reach the new button. On a phone without animations the page is there at once.
 */
export function takesTapsSoon() {
  const takesTaps = shallowRef(false)
  setTimeout(() => (takesTaps.value = true), doubleTapMilliseconds)
  return takesTaps
}
