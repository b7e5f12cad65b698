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

/** Where the last click that counted was, and all that lay there then, the topmost first. */
let clicked = { x: Infinity, y: Infinity, layers: [] as Thing[] }

/** What is in view there now, after a finger's tap. */
let view: View | undefined
interface View {
  thing: Thing
  /** Since when the client has seen it. */
  seen: number
  /** Since when the client has seen what lay there at the tap, should that come into view again. */
  uncovered: number
}

/** Where and when the finger last came down, and when it did so after its last rest. */
let touch = { x: 0, y: 0, time: -Infinity, rested: -Infinity }

function watch(mine: View) {
  if (mine !== view) return
  const thing = thingAt(clicked)
  // What comes up in this frame can be seen from the next one on.
  if (thing === mine.thing) mine.seen = Math.min(mine.seen, performance.now())
  else mine.seen = thing && clicked.layers.includes(thing) ? mine.uncovered : Infinity
  mine.thing = thing
  // Taps on a busy button bring touches, but no clicks.
  if (performance.now() > touch.time + watchMilliseconds) view = undefined
  else requestAnimationFrame(() => watch(mine))
}

const isUnread = () =>
  view !== undefined && (thingAt(clicked) !== view.thing || touch.rested < view.seen + readingMilliseconds)

function noteTouch({ timeStamp: time, changedTouches: [finger] }: TouchEvent) {
  const rested = time < touch.time + readingMilliseconds ? touch.rested : time
  touch = { x: finger!.clientX, y: finger!.clientY, time, rested }
}

/** What the client has scrolled to the place of the last tap has not come up there. */
function noteScroll({ changedTouches: [finger] }: TouchEvent) {
  if (!isNear(touch, { x: finger!.clientX, y: finger!.clientY })) view = undefined
}

/** The client has seen what the back key uncovers, but not what may still come up because of the last tap. */
export function noteBackKey() {
  if (view) view.uncovered = -Infinity
}

function judge(event: MouseEvent) {
  // Keys, screen readers and scripts click without a pointer.
  if (!event.detail) return
  const { x, y } = event
  const target = event.target as HTMLIonModalElement
  // A mouse clicks without a touch. Not every browser says which pointer a click is from.
  const isTap = event.timeStamp <= touch.time + clickMilliseconds
  // The browser itself counts the clicks of a mouse.
  const isImpatient = isTap ? isUnread() : event.detail > 1 && thingAt(event) !== clicked.layers[0]
  // Who leaves several screens taps "Back" on each of them.
  if (isImpatient && isNear(event, clicked) && !target.closest('[aria-label="Back"]')) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  clicked = { x, y, layers: document.elementsFromPoint(x, y).map(thingOf) }
  view = undefined
  if (!isTap) return
  view = { thing: clicked.layers[0], seen: -Infinity, uncovered: Infinity }
  // Who taps beside a sheet to close it has seen what lies behind it. Only a double tap must not reach that.
  if (target.backdropDismiss) view.seen = view.uncovered = touch.time
  watch(view)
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
