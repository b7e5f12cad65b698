import type { ObjectDirective } from 'vue'

export interface Swipe {
  /** In pixels. */
  distance: number
  /** In pixels per millisecond, from the first touch to the last. */
  speed: number
}

/** The handlers for a horizontal swipe. */
export interface Swipes {
  left?: (swipe: Swipe) => unknown
  right?: (swipe: Swipe) => unknown
}

const least = 40
const swipes = new WeakMap<Element, Swipes>()
let start: Touch | undefined
let startTime = 0

/** Ionic takes the finger for an iPhone's swipe back. It swipes nothing else, even if the client gives that up. */
function dropSwipeBack(event: Event) {
  const { gestureName } = (event as CustomEvent<{ gestureName: string }>).detail
  if (gestureName === 'goback-swipe') start = undefined
}

/**
 * Reports a horizontal swipe of more than 40 pixels: `<main v-swipe="{ left: () => page.next() }">`. Swipes
 * inside an element that scrolls horizontally are ignored.
 */
export const vSwipe: ObjectDirective<HTMLElement, Swipes> = {
  mounted(element, { value }) {
    swipes.set(element, value)
    document.addEventListener('ionGestureCaptured', dropSwipeBack)
    element.addEventListener(
      'touchstart',
      ({ touches, target, timeStamp }) => {
        startTime = timeStamp
        start = touches.length === 1 && !scrollsSideways(target as Element, element) ? touches[0] : undefined
      },
      { passive: true },
    )
    element.addEventListener('touchend', ({ changedTouches, timeStamp }) => {
      const end = changedTouches[0]
      if (!start || !end) return
      const [x, y] = [end.clientX - start.clientX, end.clientY - start.clientY]
      start = undefined
      if (Math.abs(x) <= least || Math.abs(x) < 2 * Math.abs(y)) return
      const distance = Math.abs(x)
      const speed = distance / Math.max(1, timeStamp - startTime)
      swipes.get(element)?.[x < 0 ? 'left' : 'right']?.({ distance, speed })
    })
  },
  updated: (element, { value }) => void swipes.set(element, value),
}

function scrollsSideways(target: Element, within: Element) {
  for (let at: Element | null = target; at && at !== within; at = at.parentElement)
    if (at.scrollWidth > at.clientWidth + 1 && /auto|scroll/.test(getComputedStyle(at).overflowX)) return true
  return false
}
