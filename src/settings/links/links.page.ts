/*
 * Loads the broker's list of links, keeps those meant for this phone and opens the one that is
 * tapped. Creating the screen starts `load`, which takes `exchangesData` from loading to ready or
 * failed. `sLinkMode` counts twice: first for whether a link is shown, then for whether its
 * address is opened as it is or through `storePageOf`.
 */
import { BrowserService, ParamService } from '@/core/browser'
import { menuTitle } from '@/core/browser/menu-title'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { phoneKind } from '@/platform/runtime'
import type { ExchangeLink } from '@/services/records'
import { nonTransactionService } from '@/services/reference-data'
import { storePageOf } from '@/shell/public/broker/app-stores'
import { failed, loading, ready, type Loaded } from '@/ui/components'

type ShownLink = ExchangeLink & { name: string; note: string }

/** Links to apps of the other platform are not shown. */
function isForThisPhone({ sLinkMode }: ExchangeLink) {
  // A link without a mode or with mode 1 is shown on both platforms. Mode 3 is added on iOS and
  // mode 2 elsewhere, so a link with mode 2 is dropped on iOS.
  return sLinkMode === undefined || [1, phoneKind === 'ios' ? 3 : 2].includes(sLinkMode)
}

/** Web pages and apps that the broker recommends. The login screens lead here too. */
export class LinksPage extends Screen {
  readonly hdrName = menuTitle('links', 'Links')
  exchangesData: Loaded<ShownLink[]> = loading()

  onCreate() {
    delete ParamService.dynamicMenu
    void AnalyticsService.setVisitedScreen('LINKS', 'LINKS')
    return this.load()
  }

  async load() {
    this.exchangesData = loading()
    try {
      const { status, result = [] } = await nonTransactionService.getExchangeLinks()
      // Thrown so that a refusal ends in the same failed state as a request that breaks off.
      if (!status) throw new Error('The gateway refused the links.')
      const shown = result.filter(isForThisPhone)
      this.exchangesData = ready(
        shown.map((link) => ({ ...link, name: link.sLinkTitle, note: link.sLinkDescription })),
      )
    } catch {
      this.exchangesData = failed<ShownLink[]>('The links could not be loaded.')()
    }
  }

  goToPage({ sLinkMode, sLinkAddress }: ExchangeLink) {
    return BrowserService.openBrowser('', sLinkMode ? storePageOf(sLinkAddress) : sLinkAddress, 1)
  }
}
