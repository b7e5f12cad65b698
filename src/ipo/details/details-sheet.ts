import { Widget } from '@/core/screen'

/**
 * A sheet that shows one offer over its host screen. The host removes it on `messageEvent`. It hides while another
 * screen covers the host, because sheets stand above all screens.
 */
export abstract class DetailsSheet<
  Props extends object,
  Events extends { [event in keyof Events]: unknown[] },
> extends Widget<Props, Events> {
  isShown = true

  onWillEnter() {
    this.isShown = true
  }

  onWillLeave() {
    this.isShown = false
  }

  closePopUp() {
    if (!this.isShown) return
    this.isShown = false
    this.report()
  }

  /** Tells the host that the sheet was closed. */
  protected abstract report(): void
}
