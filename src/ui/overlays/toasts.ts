import { toastController } from '@ionic/vue'
import { opened, type Opened } from './opened'
import { PiledToast } from './toast-piles'
import { keepInPlace } from './toast-places'

export interface ToastOptions<T> {
  header?: string
  position?: 'top' | 'middle' | 'bottom'
  /** Milliseconds; 0: until it is closed. */
  duration?: number
  buttons?: { text: string; value: T }[]
  /** A notice: its buttons are below the text. It replaces the notice with the same header. */
  stacked?: boolean
  /** Toasts of one pile share a place: the latest is in front, and closing it shows the one before. */
  pile?: string
}

/** A short message. Its result is the value of the tapped button; undefined when it timed out. */
export function toast<T>(message: string, options: ToastOptions<T> = {}): Opened<T> {
  const { header, position = 'bottom', duration = 3000, buttons = [], stacked, pile } = options
  const create = async () =>
    keepInPlace(
      await toastController.create({
        header,
        message,
        position,
        duration,
        layout: stacked ? 'stacked' : 'baseline',
        cssClass: stacked ? 'z-low' : '',
        buttons: buttons.map(({ text, value }) => ({
          text,
          handler: () => {
            void made.close(value)
            return false
          },
        })),
      }),
    )
  const made: Opened<T> = opened(pile ? Promise.resolve(new PiledToast(pile, duration, create)) : create())
  return made
}
