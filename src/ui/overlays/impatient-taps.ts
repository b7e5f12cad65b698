// On a slow phone it can take a second until a tap shows. The client taps again and again meanwhile, and one of these
// taps would hit a button that has come up under the finger and that nobody has read: "Confirm Order".

/** So long must the client have seen what is under the finger. */
const readingMilliseconds = 400
/** How far from the last tap the finger may come down on the same place, in pixels. */
const reach = 48
/** So long after a tap something may still come up because of it. */
const watchMilliseconds = 10_000

/** The control at a point of the page, or else the screen, sheet or toast that lies there. */
const thingAt = ({ x, y }: { x: number; y: number }) =>
  document.elementFromPoint(x, y)?.closest('button, a, label, input, textarea, select, ion-toast, .ion-page')

/** Where the last tap that counted was, what is there now, and since when the client has seen that. */
let last: { x: number; y: number; thing: ReturnType<typeof thingAt>; seen: number; end: number } | undefined

function watch(place: typeof last) {
  if (!place || place !== last) return
  const thing = thingAt(place)
  // What comes up in this frame can be seen from the next one on.
  place.seen = thing === place.thing ? Math.min(place.seen, performance.now()) : Infinity
  place.thing = thing
  if (performance.now() > place.end) last = undefined
  else requestAnimationFrame(() => watch(place))
}

const isImpatient = ({ target, x, y }: MouseEvent, down: number) =>
  last !== undefined &&
  Math.hypot(x - last.x, y - last.y) < reach &&
  // Who leaves several screens taps "Back" on each of them.
  !(target as Element).closest('[aria-label="Back"]') &&
  (thingAt(last) !== last.thing || down < last.seen + readingMilliseconds)

/**
 * Drops a tap at the place of the one before when something else has come up there, and the client had not seen that for
 * a moment when the finger came down. The taps after it are dropped too until the finger has rested as long. It holds for
 * screens, sheets, dialogs and toasts alike. Taps elsewhere and further taps on the same button count at once.
 */
export function dropImpatientTaps() {
  /** When the finger came down. Keys, screen readers and the click that a label passes on come without one. */
  let down: number | undefined
  const noteDown = ({ pointerType, timeStamp }: PointerEvent) => {
    down = pointerType === 'touch' ? timeStamp : undefined
  }
  const judge = (event: MouseEvent) => {
    if (down === undefined) return
    const end = performance.now() + watchMilliseconds
    if (isImpatient(event, down)) {
      event.preventDefault()
      event.stopImmediatePropagation()
      Object.assign(last!, { seen: Math.max(last!.seen, down), end })
    } else {
      last = { x: event.x, y: event.y, thing: thingAt(event), seen: -Infinity, end }
      watch(last)
    }
    down = undefined
  }
  addEventListener('pointerdown', noteDown, { capture: true, passive: true })
  addEventListener('click', judge, true)
}
