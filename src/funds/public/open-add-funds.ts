import { reportSent } from '@/account/changes'
import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { checkGuestMode } from '@/core/guest-gate'
import { settings } from '@/core/settings'
import { addFundsScreen, type AddFundsParam } from '../funds.routes'

/** Opens the broker's own page for adding funds if one is configured, else the app's screen with `prefill`. */
export function openAddFunds(prefill: AddFundsParam = '') {
  if (checkGuestMode()) return
  const { addFundsUrl } = settings
  if (!addFundsUrl) return addFundsScreen.go(prefill)
  const url = CommonMethods.createDynamicUrl(addFundsUrl)
  void BrowserService.openBrowserURLHide('Add Funds', url, 2).then((page) => page?.onExit(reportSent))
}
