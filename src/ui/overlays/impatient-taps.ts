// On a slow phone it can take a second until a tap shows. The client taps again and again meanwhile, and one of these
// taps would hit a button that has come up under the finger and that nobody has read: "Confirm Order".

/** So long must the client have seen what is under the finger. */
const readingMilliseconds = 400
/** How far apart two points can be and still be the same place for a finger, in pixels. */
const reach = 48
/** So long after a tap something may still come up because of it. */
const watchMilliseconds = 10_000
/** So much later than the touch a busy page may get its click. */
const clickMilliseconds = 3000

interface Point {
  x: number
  y: number
}
const isNear = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y) < reach

/** The control that an element belongs to, or else the screen, sheet or toast. */
const thingOf = (element?: Element | null) =>
  element?.closest('button, a, label, input, textarea, select, ion-toast, .ion-page')
const thingAt = ({ x, y }: Point) => thingOf(document.elementFromPoint(x, y))
type Thing = ReturnType<typeof thingOf>

/** Where the last tap that counted was, what is there now, and since when the client has seen that. */
let last: (Point & { thing: Thing; behind: Thing; seen: number; end: number }) | undefined

/** Where and when the finger last came down, and when it did so after its last rest. */
let touch = { x: 0, y: 0, time: -Infinity, rested: -Infinity }

function watch(place: typeof last) {
  if (!place || place !== last) return
  const thing = thingAt(place)
  // What comes up in this frame can be seen from the next one on.
  const isKnown = thing === place.thing || (thing && thing === place.behind)
  place.seen = isKnown ? Math.min(place.seen, performance.now()) : Infinity
  place.thing = thing
  if (performance.now() > place.end) last = undefined
  else requestAnimationFrame(() => watch(place))
}

const isImpatient = (event: MouseEvent) =>
  last !== undefined &&
  isNear(event, last) &&
  // Who leaves several screens taps "Back" on each of them.
  !(event.target as Element).closest('[aria-label="Back"]') &&
  (thingAt(last) !== last.thing || touch.rested < last.seen + readingMilliseconds)

function noteTouch({ timeStamp: time, changedTouches: [finger] }: TouchEvent) {
  const rested = time < touch.time + readingMilliseconds ? touch.rested : time
  touch = { x: finger!.clientX, y: finger!.clientY, time, rested }
}

/** What the client has scrolled to the place of the last tap has not come up there. */
function noteScroll({ changedTouches: [finger] }: TouchEvent) {
  if (!isNear(touch, { x: finger!.clientX, y: finger!.clientY })) last = undefined
}

function judge(event: MouseEvent) {
  // Keys, screen readers and scripts click without a pointer, and a mouse without a touch.
  if (!event.detail || event.timeStamp > touch.time + clickMilliseconds) return
  const end = performance.now() + watchMilliseconds
  if (isImpatient(event)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    last!.end = end
  } else {
    const { x, y, target } = event
    // Who taps beside a sheet to close it has seen what lies behind it. Only a double tap must not reach that.
    const closesSheet = (target as HTMLIonModalElement).backdropDismiss
    const behind = closesSheet ? thingOf(document.elementsFromPoint(x, y)[1]) : undefined
    last = { x, y, thing: thingAt(event), behind, seen: behind ? touch.time : -Infinity, end }
    watch(last)
  }
}

/**
 * Drops a tap at the place of the one before when something else has come up there, and the client had not seen that for
 * a moment when the finger came down. The taps after it are dropped too until the finger has rested as long. It holds for
 * screens, sheets, dialogs and toasts alike. Taps elsewhere and further taps on the same button count at once.
 */
export function dropImpatientTaps() {
  // A busy page gets several touches before the first of their clicks, so no click is matched with a touch.
  addEventListener('touchstart', noteTouch, { capture: true, passive: true })
  addEventListener('touchend', noteScroll, { capture: true, passive: true })
  addEventListener('click', judge, true)
}
