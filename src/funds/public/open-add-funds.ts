import { reportSent } from '@/account/changes'
import { CommonMethods } from '@/core/common'
import { checkGuestMode } from '@/core/guest-gate'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { browser } from '@/platform/browser'
import { addFundsScreen, type AddFundsParam } from '../funds.routes'

/** Opens the broker's own page for adding funds if one is configured, else the app's screen with `prefill`. */
export function openAddFunds(prefill: AddFundsParam = '') {
  if (checkGuestMode()) return
  if (settings.addFundsUrl) void openFundsPage(settings.addFundsUrl, { clearCache: true })
  else addFundsScreen.go(prefill)
}

/** Opens a page of the broker's own, on which money may move: the balances are read again once it is closed. */
export const openFundsPage = (link: string, options?: { clearCache: boolean }) =>
  safely('open-add-funds', 'openFundsPage', undefined, async () => {
    const page = await browser.openInApp(CommonMethods.createDynamicUrl(link), options)
    page.onExit(reportSent)
  })
