import { popoverController } from '@ionic/vue'
import type { MenuItem } from './menu-item'
import Menu from './menu.vue'
import { closing, ionic, type ModalOptions, type Props, type Result, type View } from './modal'
import { opened, type Opened } from './opened'

/** Opens a component at the place that was tapped, until it emits `close`. */
export function popover<C extends View>(tap: Event, component: C, props: Props<C>, options?: ModalOptions) {
  const made: Opened<Result<C>> = opened(
    popoverController.create({
      event: tap,
      alignment: opensTo(tap),
      component: closing(component, props, (result) => made.close(result)),
      ...ionic(options),
    }),
  )
  return made
}

/** Into the screen, which in a wide window is narrower than the window. */
function opensTo({ target }: Event) {
  const [button, app] = [target as Element, document.querySelector('ion-app')!].map((element) =>
    element.getBoundingClientRect(),
  ) as [DOMRect, DOMRect]
  return button.left + button.right > app.left + app.right ? 'end' : 'start'
}

export type { MenuItem }

/** A menu of a few words below a button. Its result is the value of the tapped item. */
export const menu = <T>(tap: Event, items: MenuItem<T>[]) =>
  popover(tap, Menu, { items }).result as Promise<T | undefined>
