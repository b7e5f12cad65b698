import { computed, shallowRef } from 'vue'

/** Scrolling has stopped when no scroll event has come for this long. */
const restMilliseconds = 150
/** A frame is late after one and a half frames of the display, taken to run at 30 Hz (power saving) to 60 Hz. */
const shortestFrame = 1000 / 60
const longestFrame = 1000 / 30
/** Strain begins with this many late frames within the window; a single hiccup is not strain. */
const lateFrames = 3
const windowMilliseconds = 500
/** Strain ends in mid-scroll after this long without a late frame. */
const recoveryMilliseconds = 2000

const strained = shallowRef(false)

/** True while a list scrolls and the device misses frames. Whatever redraws rows should then do so less often. */
export const isScrollStrained = computed(() => strained.value)

let restTimer: ReturnType<typeof setTimeout> | undefined
let frame: number | undefined
let previousFrameAt: number | undefined
/** The display's frame length: the shortest gap seen in this scroll. */
let frameLength = longestFrame
/** The times of the most recent late frames, oldest first. */
let lateAt: number[] = []

function onFrame(now: number) {
  frame = requestAnimationFrame(onFrame)
  const gap = previousFrameAt === undefined ? frameLength : now - previousFrameAt
  frameLength = Math.max(shortestFrame, Math.min(frameLength, gap))
  if (gap > 1.5 * frameLength) {
    lateAt = [...lateAt, now].slice(-lateFrames)
    if (lateAt.length === lateFrames && now - lateAt[0]! <= windowMilliseconds) strained.value = true
  } else if (strained.value && now - lateAt.at(-1)! > recoveryMilliseconds) {
    strained.value = false
  }
  previousFrameAt = now
}

function onRest() {
  cancelAnimationFrame(frame!)
  frame = previousFrameAt = undefined
  frameLength = longestFrame
  lateAt = []
  strained.value = false
}

/** A list calls this for each of its scroll events. Frames are watched only until the scrolling stops. */
export function reportScroll() {
  frame ??= requestAnimationFrame(onFrame)
  clearTimeout(restTimer)
  restTimer = setTimeout(onRest, restMilliseconds)
}
