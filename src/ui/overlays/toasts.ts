import { toastController } from '@ionic/vue'
import { keepNoticeClear } from './notices'
import { opened, type Opened } from './opened'

export interface ToastOptions<T> {
  header?: string
  position?: 'top' | 'middle' | 'bottom'
  /** Milliseconds; 0: until it is closed. */
  duration?: number
  buttons?: { text: string; value: T }[]
  /** A notice: its buttons are below the text. It replaces the notice with the same header, and places itself. */
  stacked?: boolean
}

/** A short message. Its result is the value of the tapped button; undefined when it timed out. */
export function toast<T>(message: string, options: ToastOptions<T> = {}): Opened<T> {
  const { header, position = 'bottom', duration = 3000, buttons = [], stacked } = options
  const making = toastController.create({
    header,
    message,
    position,
    duration,
    layout: stacked ? 'stacked' : 'baseline',
    buttons: buttons.map(({ text, value }) => ({
      text,
      handler: () => {
        void made.close(value)
        return false
      },
    })),
  })
  // The toast must not cover the screen's footer. The footer is looked up only now, because the screen may have
  // changed and a toast anchored to a hidden footer would be invisible.
  const placed = making.then((element) =>
    Object.assign(element, { positionAnchor: position === 'bottom' && !stacked ? foot() : undefined }),
  )
  const made: Opened<T> = opened(placed)
  void making.then((element) => (stacked ? keepNoticeClear : pile)(element, made)).catch(() => {})
  return made
}

const standing = new Map<HTMLIonToastElement, Opened<unknown>>()
const MOST = 3
const GAP = 8

/**
 * Stacks the toasts of one position, the newest at the edge. A toast without buttons closes early when its message
 * is repeated or the stack grows too high.
 */
async function pile(element: HTMLIonToastElement, toast: Opened<unknown>) {
  const { position } = element
  const others = at(position).filter(({ duration, buttons }) => duration && !buttons?.length)
  const different = others.filter(({ message }) => message !== element.message).slice(0, MOST - 1)
  for (const other of others) if (!different.includes(other)) end(other)
  standing.set(element, toast)
  // The toast's height is known once it starts to appear.
  element.addEventListener('willPresent', () => requestAnimationFrame(() => arrange(position)))
  await toast.result
  standing.delete(element)
  arrange(position)
}

/** Newest first. */
const at = (position: string) => [...standing.keys()].filter((one) => one.position === position).reverse()

function end(element: HTMLIonToastElement) {
  element.style.visibility = 'hidden'
  void standing.get(element)?.close()
  standing.delete(element)
}

function arrange(position: string) {
  let taken = 0
  for (const element of at(position)) {
    element.style.transform = `translateY(${position === 'bottom' ? -taken : taken}px)`
    taken += (element.shadowRoot?.querySelector('.toast-wrapper')?.clientHeight ?? 0) + GAP
  }
}

const shown = 'ion-router-outlet > .ion-page:not(.ion-page-hidden)'

const foot = () =>
  [
    ...document.querySelectorAll<HTMLElement>(
      // A screen may wrap itself in a page of its own.
      `${shown} > ion-footer, ${shown} > .ion-page > ion-footer`,
    ),
  ].findLast(({ offsetParent }) => offsetParent)
