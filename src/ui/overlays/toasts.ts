import { toastController } from '@ionic/vue'
import { opened, type Opened } from './opened'

export interface ToastOptions<T> {
  header?: string
  position?: 'top' | 'middle' | 'bottom'
  /** Milliseconds; 0: until it is closed. */
  duration?: number
  buttons?: { text: string; value: T }[]
  /** Buttons below the text instead of beside it. */
  stacked?: boolean
}

/** A short message. Its result is the value of the tapped button; nothing when the time was over. */
export function toast<T>(message: string, options: ToastOptions<T> = {}): Opened<T> {
  const { header, position = 'bottom', duration = 3000, buttons = [], stacked } = options
  const made: Opened<T> = opened(
    toastController.create({
      header,
      message,
      position,
      duration,
      layout: stacked ? 'stacked' : 'baseline',
      // What stands at the foot of the screen stays free.
      positionAnchor: position === 'bottom' ? foot() : undefined,
      buttons: buttons.map(({ text, value }) => ({
        text,
        handler: () => {
          void made.close(value)
          return false
        },
      })),
    }),
  )
  return made
}

const foot = () =>
  [
    ...document.querySelectorAll<HTMLElement>(
      'ion-router-outlet > .ion-page:not(.ion-page-hidden) > ion-footer',
    ),
  ].at(-1)
