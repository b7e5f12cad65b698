import { modalController } from '@ionic/vue'
import { h, type Component, type VNodeProps } from 'vue'
import { opened, type Opened } from './opened'
import { stays } from './presented'

export interface ModalOptions {
  cssClass?: string
  /** Its name for screen readers. */
  label?: string
  /** Neither a tap outside nor the back key closes it. */
  mustAnswer?: boolean
  /** Asked when the user dismisses it (back key, tap outside); false keeps it open. */
  canClose?: () => boolean
  /** Stays open when a root move destroys the screen below it. */
  outlivesScreen?: boolean
}

/** The type of an imported `.vue` component. */
export type View = Component & (abstract new (...args: never[]) => { $props: object })
type Given<C extends View> = InstanceType<C>['$props']
export type Props<C extends View> = Omit<Given<C>, keyof VNodeProps | 'class' | 'style' | 'onClose'>
/** The payload of the component's `close` event: `defineEmits<{ close: [result: Result] }>()`. */
export type Result<C extends View> =
  Given<C> extends { onClose?: ((result: infer R) => unknown) | undefined } ? R : undefined

/**
 * Opens a component above the screens, until it emits `close`:
 *
 *     const authorisation = await modal(EdisSummary, { scrip, quantity }).result
 */
export function modal<C extends View>(component: C, props: Props<C>, options?: ModalOptions) {
  const made: Opened<Result<C>> = opened(
    modalController.create({
      component: closing(component, props, (result) => made.close(result)),
      ...ionic(options),
      canDismiss: dismissRule(options?.canClose),
    }),
  )
  return made
}

/**
 * Ionic's `canDismiss`. The app itself can always close an overlay, for example when the session ends. After a drag,
 * `Sheet` asks the rule and closes itself.
 */
export const dismissRule = (canClose?: () => boolean) =>
  !canClose ||
  (async (_data?: unknown, role = '') =>
    ['back', 'backdrop'].includes(role) ? canClose() : role !== 'gesture')

/** The component with its properties, as a function: the only form for which Ionic has a type. */
export const closing =
  <C extends View>(component: C, props: Props<C>, onClose: (result: Result<C>) => unknown) =>
  () =>
    h(component as Component, { ...props, onClose })

export const ionic = ({
  cssClass = '',
  label,
  mustAnswer = false,
  outlivesScreen = false,
}: ModalOptions = {}) => ({
  cssClass: [...cssClass.split(' '), outlivesScreen ? stays : ''].filter(Boolean),
  backdropDismiss: !mustAnswer,
  ...(label && { htmlAttributes: { 'aria-label': label } }),
})
