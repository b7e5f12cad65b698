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

/** What the last click that counted hit, and what lay behind that, the topmost first. */
let layers: Thing[] = []

/**
 * Where the last tap that counted was, what is there now, and since when the client has seen that. Of what lay there
 * before and comes into view again, `uncovered` says since when.
 */
let last: (Point & { thing: Thing; seen: number; uncovered: number }) | undefined

/** Where and when the finger last came down, and when it did so after its last rest. */
let touch = { x: 0, y: 0, time: -Infinity, rested: -Infinity }

function watch(place: typeof last) {
  if (!place || place !== last) return
  const thing = thingAt(place)
  // What comes up in this frame can be seen from the next one on.
  if (thing === place.thing) place.seen = Math.min(place.seen, performance.now())
  else place.seen = layers.includes(thing) ? place.uncovered : Infinity
  place.thing = thing
  // Taps on a busy button bring touches, but no clicks.
  if (performance.now() > touch.time + watchMilliseconds) last = undefined
  else requestAnimationFrame(() => watch(place))
}

const isImpatient = (event: MouseEvent) =>
  last !== undefined &&
  isNear(event, last) &&
  (thingAt(last) !== last.thing || touch.rested < last.seen + readingMilliseconds)

/** The browser itself counts the clicks of a mouse. */
const isSecondClickElsewhere = (event: MouseEvent) => event.detail > 1 && thingAt(event) !== layers[0]

function noteTouch({ timeStamp: time, changedTouches: [finger] }: TouchEvent) {
  const rested = time < touch.time + readingMilliseconds ? touch.rested : time
  touch = { x: finger!.clientX, y: finger!.clientY, time, rested }
}

/** What the client has scrolled to the place of the last tap has not come up there. */
function noteScroll({ changedTouches: [finger] }: TouchEvent) {
  if (!isNear(touch, { x: finger!.clientX, y: finger!.clientY })) last = undefined
}

/** The client has seen what the back key uncovers, but not what may still come up because of the last tap. */
export function noteBackKey() {
  if (last) last.uncovered = -Infinity
}

function judge(event: MouseEvent) {
  // Keys, screen readers and scripts click without a pointer.
  if (!event.detail) return
  const target = event.target as HTMLIonModalElement
  // A mouse clicks without a touch. Not every browser says which pointer a click is from.
  const isTap = event.timeStamp <= touch.time + clickMilliseconds
  // Who leaves several screens taps "Back" on each of them.
  if (!target.closest('[aria-label="Back"]') && (isTap ? isImpatient : isSecondClickElsewhere)(event)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  const { x, y } = event
  layers = document.elementsFromPoint(x, y).map(thingOf)
  if (!isTap) return
  last = { x, y, thing: layers[0], seen: -Infinity, uncovered: Infinity }
  // Who taps beside a sheet to close it has seen what lies behind it. Only a double tap must not reach that.
  if (target.backdropDismiss) last.seen = last.uncovered = touch.time
  watch(last)
}

/**
 * Drops a tap at the place of the one before when something else has come up there, and the client had not seen that for
 * a moment when the finger came down. The taps after it are dropped too until the finger has rested as long. It holds for
 * screens, sheets, dialogs and toasts alike. Taps elsewhere and further taps on the same button count at once. Of a mouse
 * it drops the second click of a double click that hits something else than the first.
 */
export function dropImpatientTaps() {
  // A busy page gets several touches before the first of their clicks, so no click is matched with a touch.
  addEventListener('touchstart', noteTouch, { capture: true, passive: true })
  addEventListener('touchend', noteScroll, { capture: true, passive: true })
  addEventListener('click', judge, true)
}
