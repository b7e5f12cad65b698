import { toastservice } from '@/core/dialogs'
import { Screen } from '@/core/screen'
import {
  hasPriceWidgets,
  shownPriceWidgets,
  switchPriceWidget,
  type PriceWidget,
} from '@/platform/price-widgets'

/** Switches the live prices that the phone shows outside the app. */
export class WidgetsPage extends Screen {
  readonly isAvailable = hasPriceWidgets()
  /** What the phone says that it shows. */
  private shown: PriceWidget[] = []

  /** The user may have closed one outside the app. */
  onWillEnter() {
    if (this.isAvailable) return this.readShown()
  }

  private async readShown() {
    this.shown = await shownPriceWidgets()
  }

  isOn(widget: PriceWidget) {
    return this.shown.includes(widget)
  }

  /** The switch moves only once the phone has followed. */
  async turn(widget: PriceWidget, isOn = false) {
    await switchPriceWidget(widget, isOn).catch(() =>
      toastservice.showAtBottom('The phone could not change this widget.'),
    )
    await this.readShown()
  }
}
