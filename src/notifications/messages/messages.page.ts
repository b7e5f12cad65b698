import { ParamService } from '@/core/browser'
import { menuTitle } from '@/core/browser/menu-title'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { Option } from '@/ui/components'
import { MessageLists, type MessageTab } from './message-lists'
import { plainPush } from './message-rows'

/** What the broker and the exchanges have written to the user, and what became of the orders. */
export class MessagesPage extends Screen {
  readonly hdrName = menuTitle('messages', 'Messages')
  readonly tabs: Option<MessageTab>[] = [
    { value: 'BROKERMESSAGE', text: settings.messageTabs?.broker || 'Broker messages' },
    { value: 'ORDERMESSAGE', text: settings.messageTabs?.orders || 'Order' },
    { value: 'EXCHANGEMESSAGE', text: 'Exchange' },
  ]
  statusmode: MessageTab = 'BROKERMESSAGE'
  showSearch = false
  readonly messages = new MessageLists({ pushRow: plainPush })

  get list() {
    return this.messages.lists[this.statusmode]
  }

  /** "Search broker messages" */
  get searchHint() {
    return `Search ${this.statusmode.split('M')[0]!.toLowerCase()} messages`
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('MESSAGES', 'MESSAGES')
    g.logManager.writeUserAnalytics('MessagesPage', '', 'VISIT')
    return this.messages.open(this.statusmode)
  }

  onWillLeave() {
    delete ParamService.dynamicMenu
  }

  eventChanged(tab: MessageTab) {
    this.statusmode = tab
    return this.messages.open(tab)
  }

  doRefresh() {
    return this.list.refresh()
  }

  showSearchPopup() {
    this.showSearch = true
  }
}
