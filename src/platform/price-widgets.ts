import { Capacitor } from '@capacitor/core'
import { guarded, nativePart, plugin } from './plugin'
import { onPhone } from './runtime'

/** Where a phone can show live prices outside the app. */
export type PriceWidget = 'picture-in-picture' | 'notification-drawer' | 'lock-screen'

/** What the app needs of a phone for them. The native project supplies it as a plugin: see docs/phone.md. */
interface PriceWidgets {
  show(options: { widget: PriceWidget }): Promise<void>
  hide(options: { widget: PriceWidget }): Promise<void>
  /** The widgets that are shown now. */
  shown(): Promise<{ widgets: PriceWidget[] }>
}

const pluginName = 'ZoltPriceWidgets'
const priceWidgets = onPhone ? phoneWidgets() : simulatedWidgets()

function phoneWidgets(): PriceWidgets {
  const load = nativePart<typeof pluginName, PriceWidgets>(pluginName)
  return {
    show: (options) => plugin(load, ({ ZoltPriceWidgets }) => ZoltPriceWidgets.show(options)),
    hide: (options) => plugin(load, ({ ZoltPriceWidgets }) => ZoltPriceWidgets.hide(options)),
    shown: () => plugin(load, ({ ZoltPriceWidgets }) => ZoltPriceWidgets.shown()),
  }
}

/** The simulated device only remembers which are on. */
function simulatedWidgets(): PriceWidgets {
  const widgets = new Set<PriceWidget>()
  return {
    show: async ({ widget }) => void widgets.add(widget),
    hide: async ({ widget }) => void widgets.delete(widget),
    shown: async () => ({ widgets: [...widgets] }),
  }
}

/** False on a phone whose build lacks the plugin; the functions below then reject. */
export const hasPriceWidgets = () => !onPhone || Capacitor.isPluginAvailable(pluginName)

export const shownPriceWidgets = () => guarded(async () => (await priceWidgets.shown()).widgets)

export const switchPriceWidget = (widget: PriceWidget, isOn: boolean) =>
  guarded(() => priceWidgets[isOn ? 'show' : 'hide']({ widget }))
