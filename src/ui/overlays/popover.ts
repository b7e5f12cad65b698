import { popoverController } from '@ionic/vue'
import type { MenuItem } from './menu-item'
import Menu from './menu.vue'
import { closing, ionic, type ModalOptions, type Props, type Result, type View } from './modal'
import { opened, type Opened } from './opened'

export interface PopoverOptions extends ModalOptions {
  /** Points at the tapped element with an arrow, which Ionic draws only in its iOS look. */
  arrow?: boolean
  /** Opens centred below the tapped element. */
  centred?: boolean
}

/** The elements whose popover is still on its way: the second tap of a double tap must not open another above it. */
const opening = new Set<EventTarget>()
const ignored: Opened<never> = {
  shown: Promise.resolve(),
  result: Promise.resolve(undefined),
  closedBy: Promise.resolve(undefined),
  close: () => Promise.resolve(),
}

/** Opens a component at the place that was tapped, until it emits `close`. */
export function popover<C extends View>(
  tap: Event,
  component: C,
  props: Props<C>,
  options?: PopoverOptions,
): Opened<Result<C>> {
  const { target } = tap
  if (target && opening.has(target)) return ignored
  const made: Opened<Result<C>> = opened(
    popoverController.create({
      event: tap,
      ...(options?.arrow && { mode: 'ios' }),
      alignment: (options?.arrow || options?.centred) && mayCentre(tap) ? 'center' : opensTo(tap),
      component: closing(component, props, (result) => made.close(result)),
      ...ionic(options),
      htmlAttributes: { role: 'dialog', 'aria-label': options?.label ?? nameOf(target as Element | null) },
    }),
  )
  if (target) {
    const isOpen = () => opening.delete(target)
    opening.add(target)
    made.shown.then(isOpen, isOpen)
  }
  return made
}

/** A popover without a label of its own has the name of its button. */
const nameOf = (target: Element | null) => {
  const button = target?.closest('button')
  return button?.getAttribute('aria-label') || button?.textContent.trim() || 'More'
}

/** Aligns the popover towards the middle of the app, which may be narrower than the window. */
function opensTo({ target }: Event) {
  const [button, app] = [target as Element, document.querySelector('ion-app')!].map((element) =>
    element.getBoundingClientRect(),
  ) as [DOMRect, DOMRect]
  return button.left + button.right > app.left + app.right ? 'end' : 'start'
}

/** Ionic keeps a popover inside the window, but not inside the narrow column that the app is in a wide window. */
function mayCentre({ target }: Event) {
  const button = (target as Element).getBoundingClientRect()
  const app = document.querySelector('ion-app')!.getBoundingClientRect()
  const offCentre = Math.abs(button.left + button.right - app.left - app.right) / 2
  return app.left === 0 || offCentre < app.width / 8
}

export type { MenuItem }

/** A short menu below a button. Resolves to the value of the tapped item. */
export const menu = <T>(tap: Event, items: MenuItem<T>[]) =>
  popover(tap, Menu, { items }).result as Promise<T | undefined>
