import { BrowserService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import type { AccountOpening } from '@/core/settings.types'
import { phoneKind } from '@/platform/runtime'
import { go } from '@/ui/stack'

/** Opens the broker's online account opening if there is one, else the registration request. */
export function openRegistration({ ekycurl, ekyctitle = '', ...modes }: AccountOpening = {}) {
  if (ekycurl) BrowserService.openLink(ekyctitle, ekycurl, modes)
  else if (settings.registerLink) {
    void BrowserService.openBrowser('User Registration', settings.registerLink, phoneKind === 'ios' ? 2 : 1)
  } else go(c.C_S_PAGE_ROUTE_REGISTER)
}
