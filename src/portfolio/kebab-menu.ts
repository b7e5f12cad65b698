import { lockClosedOutline, refreshOutline } from 'ionicons/icons'
import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { readPreferredExchange, writePreferredExchange } from '@/orderentry/public/preferred-exchange'
import type { MenuEntry } from '@/ui/components'

/** The menu of the holdings toolbar. Its entries follow the user record, and so need no update. */
export class KebabMenu extends Model {
  showKebabPopup = false

  get showPledgeButton() {
    const { ClientFacilityTemplate, Holding } = g.User
    return Holding.length > 0 && String(ClientFacilityTemplate.getItem(c.C_V_MENU_PLEDGE)) === '1'
  }

  get kebabMenu() {
    const entries: MenuEntry[] = []
    if (this.showPledgeButton)
      entries.push({ text: c.C_S_PLEDGE_MENU_TITLE, icon: lockClosedOutline, run: this.pledgeRequest })
    if (settings.offersPreferredExchange && g.User.defaultExchange)
      entries.push({ text: 'Reset Default Exchange', icon: refreshOutline, run: this.deleteDefaultExchange })
    return entries
  }

  /** After a restart the user record lacks the stored default exchange until somebody reads it. */
  async kebabMenuUpdate() {
    await readPreferredExchange()
  }

  pledgeRequest() {
    this.showKebabPopup = false
    CommonMethods.pledgeBrowserRequest(BrowserService)
  }

  async deleteDefaultExchange() {
    this.showKebabPopup = false
    if (!(await AlertService.showAlertWithCallback('Are you sure you want to reset your default exchange?')))
      return
    await writePreferredExchange('')
    toastservice.showAtBottom('Default exchange setting reset successfully')
  }
}
