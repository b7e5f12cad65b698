import { Widget } from '../screen'

/**
 * A sheet that shows one entry of a list over its host screen. The host removes it on `messageEvent`. It hides while another
 * screen covers the host, because sheets stand above all screens.
 */
export abstract class DetailsSheet<
  Props extends object,
  Events extends { [event in keyof Events]: unknown[] },
> extends Widget<Props, Events> {
  isShown = true
  private isClosed = false

  onWillEnter() {
    this.isShown = !this.isClosed
    // The sheet was closing when another screen opened. Unless the host hears of it now, it can't open the sheet again.
    if (this.isClosed) this.after(0, this.report)
  }

  onWillLeave() {
    this.isShown = false
  }

  closePopUp() {
    if (!this.isShown) return
    this.isShown = false
    this.isClosed = true
  }

  /** The host is told only now, because Ionic fails when a sheet is removed before it has tidied up. */
  onDismissed() {
    if (this.isClosed) this.after(0, this.report)
  }

  /** Tells the host that the sheet was closed. */
  protected abstract report(): void
}
