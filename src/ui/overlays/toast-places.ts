import { open } from './presented'

// Toasts come unasked, and some stay until they are answered. So each keeps clear of the screen's buttons and of open
// sheets, also of those that appear after it.

/** A bar or sheet this near to an edge of the screen counts as reaching it. */
const NEAR = 64
const GAP = 8
const FOLLOW_MS = 150
/** So many toasts without buttons may stand at one edge. */
const MOST = 3

const standing = new Set<HTMLIonToastElement>()
let timer: ReturnType<typeof setInterval> | undefined

const isNotice = ({ layout }: HTMLIonToastElement) => layout === 'stacked'

/** Places the toast while it is shown, and closes those that it replaces. */
export function keepInPlace(element: HTMLIonToastElement) {
  element.addEventListener('willPresent', () => {
    for (const other of replacedBy(element)) {
      other.style.visibility = 'hidden'
      void other.dismiss()
      standing.delete(other)
    }
    standing.add(element)
    // The toast's height is known once it starts to appear.
    requestAnimationFrame(place)
    // No event tells of everything that moves: sheets are dragged, and footers change with their screen.
    timer ??= setInterval(place, FOLLOW_MS)
  })
  element.addEventListener('didDismiss', () => {
    standing.delete(element)
    if (standing.size) return place()
    clearInterval(timer)
    timer = undefined
  })
  return element
}

/**
 * A batch of orders brings a notice for every trade: only the latest is shown. A toast without buttons closes early when
 * its message is repeated or too many stand at its edge.
 */
function replacedBy(element: HTMLIonToastElement) {
  const newestFirst = [...standing].reverse()
  if (isNotice(element)) return newestFirst.filter((one) => isNotice(one) && one.header === element.header)
  const passing = newestFirst.filter(
    (one) => !isNotice(one) && one.position === element.position && one.duration && !one.buttons?.length,
  )
  const different = passing.filter(({ message }) => message !== element.message).slice(0, MOST - 1)
  return passing.filter((one) => !different.includes(one))
}

const heightOf = (toast: HTMLIonToastElement) =>
  toast.shadowRoot?.querySelector('.toast-wrapper')?.clientHeight ?? 0

/** The way of a toast from the lower edge to the upper, less its height: its element is as high as the screen. */
const TO_TOP = `${GAP}px + var(--ion-safe-area-top, 0px) + var(--ion-safe-area-bottom, 0px) - 100%`

/**
 * The newest is nearest to its edge; notices, which are tall, are above the others. What doesn't fit below a keypad goes
 * to the upper edge, and waits there until it fits above the boxes. There those that go by themselves come first.
 */
function place() {
  const newestFirst = [...standing].reverse().filter(heightOf)
  const atBottom = newestFirst.filter(({ position }) => position === 'bottom')
  const height = atBottom.reduce((sum, one) => sum + heightOf(one) + GAP, 0)
  const taken = { top: 0, middle: 0, bottom: liftFromBottom(height) }
  const room = roomAroundKeypad()
  const isLast = room.above < Infinity ? (one: HTMLIonToastElement) => !one.duration : isNotice
  for (const element of [...newestFirst.filter((one) => !isLast(one)), ...newestFirst.filter(isLast)]) {
    const { position } = element
    const space = heightOf(element) + GAP
    element.style.visibility = ''
    if (position === 'bottom' && taken.bottom + space > room.below) {
      taken.top += space
      if (taken.top > room.above) element.style.visibility = 'hidden'
      element.style.transform = `translateY(calc(${taken.top}px + ${TO_TOP}))`
    } else {
      element.style.transform = `translateY(${position === 'bottom' ? -taken.bottom : taken[position]}px)`
      taken[position] += space
    }
  }
}

/** The upper and lower end of the screen, without what belongs to the phone. */
function screenEnds() {
  const { top, bottom } = document.querySelector('ion-app')!.getBoundingClientRect()
  const style = getComputedStyle(document.body)
  const safeArea = (edge: string) => parseFloat(style.getPropertyValue(`--ion-safe-area-${edge}`)) || 0
  return { top: top + safeArea('top'), bottom: bottom - safeArea('bottom') }
}

/** Above the boxes that a keypad fills, and below its keys. */
function roomAroundKeypad() {
  const keys = document.querySelector('ion-router-outlet .z-keys')
  const boxes = keys?.closest('.ion-page')?.querySelector('.z-pin')
  if (!keys?.clientHeight || !boxes || open('ion-modal').length) return { above: Infinity, below: Infinity }
  const { top, bottom } = screenEnds()
  return {
    above: boxes.getBoundingClientRect().top - top,
    below: bottom - keys.getBoundingClientRect().bottom,
  }
}

/**
 * How far toasts of this height in all have to move up from the bottom of the screen: above an open sheet where they
 * fit, otherwise above the buttons.
 */
function liftFromBottom(height: number) {
  const { top } = document.querySelector('ion-app')!.getBoundingClientRect()
  const { bottom } = screenEnds()
  const sheet = open('ion-modal').at(-1)
  const box = sheet?.shadowRoot?.querySelector('.modal-wrapper')?.getBoundingClientRect()
  // A sheet that is not drawn up to its full height ends below the screen.
  if (box && box.bottom > bottom - NEAR && box.top - top > height + GAP) return bottom - box.top
  const bars = (sheet ?? document.querySelector('ion-router-outlet')!).querySelectorAll('ion-footer, .z-bar')
  const tops = [...bars]
    .map((bar) => bar.getBoundingClientRect())
    .filter((bar) => bar.height && Math.abs(bar.bottom - bottom) < NEAR)
    .map(({ top }) => top)
  return bottom - Math.min(bottom, ...tops)
}
