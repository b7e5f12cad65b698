import { watch } from 'vue'
import { isScrollStrained } from '@/ui/components/lists/scroll-strain'

/** A hidden page draws no frames, so a timer runs the work after this long. */
const hiddenMilliseconds = 100
/** The time between two deliveries of quotes while a scrolling list misses frames. */
const strainedMilliseconds = 1000

/** Runs `work` before the next frame is drawn, or soon when none is. */
function beforeNextFrame(work: () => void) {
  let frame = 0
  const run = () => {
    clearTimeout(timer)
    if (frame) cancelAnimationFrame(frame)
    work()
  }
  const timer = setTimeout(run, hiddenMilliseconds)
  if (typeof requestAnimationFrame === 'function') frame = requestAnimationFrame(run)
}

/**
 * Runs `work` before the next frame that may change prices. Normally that is the very next frame. While a scrolling
 * list misses frames it is one frame a second, or the first one after the strain ends.
 */
export function beforePriceFrame(work: () => void) {
  if (!isScrollStrained.value) return beforeNextFrame(work)
  const release = () => {
    clearTimeout(timer)
    stopWatching()
    beforeNextFrame(work)
  }
  // Waiting for the clock's next full second puts all callers into the same frame.
  const timer = setTimeout(release, strainedMilliseconds - (Date.now() % strainedMilliseconds))
  const stopWatching = watch(isScrollStrained, release, { flush: 'sync' })
}
