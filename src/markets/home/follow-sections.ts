import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import type { MarketSection } from './sections'

interface Follower {
  sections: readonly MarketSection[]
  /** The user comes near a section. Called again and again while they do. */
  reach(section: string): unknown
  /** Another section has come into view. */
  setTabSelection(section: string): void
}

/** Once the user scrolls, sections load this far below the screen, so that they are there when they come into view. */
const ahead = 900
/** Before that, only a section of which so much can be seen loads. */
const seenAtFirst = 120
/** The section at this line is the one in view. */
const probe = 100
const scrollMilliseconds = 1000

/**
 * Follows the sections of a long page: which of them is in view, and which will be soon. The returned function scrolls to
 * a section and stays at it while those above it load and grow, until the user touches the page.
 */
export function followSections(content: Readonly<Ref<{ $el: unknown } | null>>, page: Follower) {
  let scroller: HTMLElement | undefined
  let hasScrolled = false
  let isChecking = false
  /** The section that was tapped. */
  let target: MarketSection | undefined
  let isMoving = false

  const placeOf = ({ anchor }: MarketSection) => {
    const element = anchor && scroller && document.getElementById(anchor)
    return element ? element.getBoundingClientRect().top - scroller!.getBoundingClientRect().top : undefined
  }

  function check() {
    isChecking = false
    // While another screen covers this one, every place reads 0.
    if (!scroller?.clientHeight) return
    const { clientHeight, scrollHeight, scrollTop } = scroller
    const places = page.sections.flatMap((section) => {
      const top = placeOf(section)
      return top === undefined ? [] : { section, top }
    })
    const reach = clientHeight + (hasScrolled ? ahead : -seenAtFirst)
    for (const { section, top } of places) if (top < reach) void page.reach(section.value)
    if (target) return
    // The last sections never get up to the line, so it comes down to them.
    const rest = scrollHeight - clientHeight - scrollTop
    const line = Math.max(probe, clientHeight - Math.max(rest, 0))
    const inView = places.findLast(({ top }) => top <= line) ?? places[0]
    if (inView) page.setTabSelection(inView.section.value)
  }

  function checkSoon() {
    if (!isChecking) requestAnimationFrame(check)
    isChecking = true
  }
  function scrolled() {
    hasScrolled = true
    checkSoon()
  }
  function release() {
    target = undefined
  }
  /** Sections have grown, or have come or gone. */
  function resized() {
    if (target && !isMoving) scroller!.scrollTop += placeOf(target) ?? 0
    checkSoon()
  }

  const sizes = new ResizeObserver(resized)
  const touches = ['touchstart', 'wheel', 'keydown', 'mousedown'] as const
  onMounted(async () => {
    const element = content.value?.$el as HTMLIonContentElement | undefined
    scroller = await element?.getScrollElement()
    if (!element || !scroller) return
    scroller.addEventListener('scroll', scrolled, { passive: true })
    for (const touch of touches) scroller.addEventListener(touch, release, { passive: true })
    for (const child of element.children) sizes.observe(child)
  })
  onBeforeUnmount(() => {
    sizes.disconnect()
    release()
  })

  return function show(section: MarketSection) {
    if (!scroller) return
    target = section
    isMoving = true
    const [begun, from] = [performance.now(), scroller.scrollTop]
    const move = (now: number) => {
      if (target !== section) {
        // Another tab may have been tapped, and its own way begun.
        isMoving = target !== undefined
        return
      }
      const passed = Math.min(Math.max(now - begun, 0) / scrollMilliseconds, 1)
      // Fast at first. The way is measured anew in each frame, because sections load on it.
      const share = 1 - (1 - passed) ** 5
      const way = scroller!.scrollTop + (placeOf(section) ?? 0) - from
      scroller!.scrollTop = from + way * share
      if (passed < 1) requestAnimationFrame(move)
      else isMoving = false
    }
    requestAnimationFrame(move)
  }
}
