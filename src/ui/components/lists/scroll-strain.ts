import { computed, shallowRef } from 'vue'

/** Scrolling has stopped when no scroll event has come for this long. */
const restMilliseconds = 150
/** One and a half frames at 60 Hz: a longer gap means that a frame was missed. */
const longestGap = 25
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
/** The times of the most recent late frames, oldest first. */
let lateAt: number[] = []

function onFrame(now: number) {
  frame = requestAnimationFrame(onFrame)
  if (now - (previousFrameAt ?? now) > longestGap) {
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
  lateAt = []
  strained.value = false
}

/** A list calls this for each of its scroll events. Frames are watched only until the scrolling stops. */
export function reportScroll() {
  frame ??= requestAnimationFrame(onFrame)
  clearTimeout(restTimer)
  restTimer = setTimeout(onRest, restMilliseconds)
}
