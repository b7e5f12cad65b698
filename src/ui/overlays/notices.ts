import type { Opened } from './opened'

// A notice is tall and comes unasked, often together with the result of the order that it reports. So it keeps clear
// of the screen's buttons and of open sheets, also of those that appear after it.

const GAP = 8
/** A bar or sheet this near to an edge of the screen counts as reaching it. */
const NEAR = 64
const FOLLOW_MS = 150

const notices = new Map<HTMLIonToastElement, Opened<unknown>>()

/** Places the notice until it closes. A batch of orders brings one for every trade: only the latest is shown. */
export async function keepNoticeClear(element: HTMLIonToastElement, notice: Opened<unknown>) {
  for (const [other, opened] of notices) {
    if (other.header !== element.header) continue
    other.style.visibility = 'hidden'
    notices.delete(other)
    void opened.close()
  }
  notices.set(element, notice)
  element.addEventListener('willPresent', () => requestAnimationFrame(place))
  // No event tells of everything that moves: sheets are dragged, and footers change with their screen.
  const timer = setInterval(place, FOLLOW_MS)
  await notice.result.finally(() => clearInterval(timer))
  notices.delete(element)
}

/** Notices stand above the buttons of the screen, or at its top while a sheet takes its lower part. */
function place() {
  const frame = document.querySelector('ion-app')!.getBoundingClientRect()
  const sheet = [...document.querySelectorAll('ion-modal.show-modal')].at(-1)
  const sheetTop = sheet?.shadowRoot?.querySelector('.modal-wrapper')?.getBoundingClientRect().top ?? 0
  const screenTop = frame.top + safeArea('top')
  const atTop = sheetTop > screenTop + NEAR
  let edge = atTop ? screenTop : lowerEdge(sheet ?? document.querySelector('ion-router-outlet')!, frame)
  for (const element of [...notices.keys()].reverse()) {
    const box = boxOf(element)
    if (!box?.offsetHeight) continue
    const top = atTop ? edge + GAP : edge - GAP - box.offsetHeight
    element.style.transform = `translateY(${top - frame.top - box.offsetTop}px)`
    edge = atTop ? top + box.offsetHeight : top
  }
}

const boxOf = (toast: Element) => toast.shadowRoot?.querySelector<HTMLElement>('.toast-wrapper')

const safeArea = (side: 'top' | 'bottom') =>
  parseFloat(getComputedStyle(document.body).getPropertyValue(`--ion-safe-area-${side}`)) || 0

/** The top of whatever stands at the bottom of the screen: its footer, its buttons, other toasts. */
function lowerEdge(screen: Element, frame: DOMRect) {
  const bottom = frame.bottom - safeArea('bottom')
  const bars = [...screen.querySelectorAll('ion-footer, .z-bar')]
    .map((bar) => bar.getBoundingClientRect())
    .filter((bar) => bar.height && Math.abs(bar.bottom - bottom) < NEAR)
  const toasts = [...document.querySelectorAll('ion-toast')]
    .filter(({ position, layout }) => position === 'bottom' && layout !== 'stacked')
    .flatMap((toast) => boxOf(toast)?.getBoundingClientRect() ?? [])
    .filter(({ height }) => height)
  return Math.min(bottom, ...[...bars, ...toasts].map(({ top }) => top))
}
