import type { ObjectDirective } from 'vue'

/** The handlers for a horizontal swipe. */
export interface Swipes {
  left?: () => unknown
  right?: () => unknown
}

const least = 40
const swipes = new WeakMap<Element, Swipes>()

/**
 * Reports a horizontal swipe of more than 40 pixels: `<main v-swipe="{ left: () => page.next() }">`. Swipes
 * inside an element that scrolls horizontally are ignored.
 */
export const vSwipe: ObjectDirective<HTMLElement, Swipes> = {
  mounted(element, { value }) {
    swipes.set(element, value)
    let start: Touch | undefined
    element.addEventListener(
      'touchstart',
      ({ touches, target }) => {
        start = touches.length === 1 && !scrollsSideways(target as Element, element) ? touches[0] : undefined
      },
      { passive: true },
    )
    element.addEventListener('touchend', ({ changedTouches }) => {
      const end = changedTouches[0]
      if (!start || !end) return
      const [x, y] = [end.clientX - start.clientX, end.clientY - start.clientY]
      start = undefined
      if (Math.abs(x) <= least || Math.abs(x) < 2 * Math.abs(y)) return
      swipes.get(element)?.[x < 0 ? 'left' : 'right']?.()
    })
  },
  updated: (element, { value }) => void swipes.set(element, value),
}

function scrollsSideways(target: Element, within: Element) {
  for (let at: Element | null = target; at && at !== within; at = at.parentElement)
    if (at.scrollWidth > at.clientWidth + 1 && /auto|scroll/.test(getComputedStyle(at).overflowX)) return true
  return false
}
