import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { failed, loading, ready, type Loaded } from '@/ui/components'

const nothingChosen = {
  recommendations: false,
  alerts: false,
  order_message: false,
  broker_message: false,
  exchange_message: false,
  market_news: false,
}
type Choices = typeof nothingChosen
export type Choice = keyof Choices

/** What is stored, over the defaults; text that cannot be read counts as no choice. */
function choicesOf(stored: string | undefined): Choices {
  try {
    const value: unknown = JSON.parse(stored || '{}')
    return { ...nothingChosen, ...(typeof value === 'object' && !Array.isArray(value) ? value : {}) }
  } catch {
    return { ...nothingChosen }
  }
}

/** Which notifications the user wants to see while using the app. They are saved when the screen is left. */
export class InAppNotificationPage extends Screen {
  param: Loaded<Choices> = loading()
  /** What the user has changed here. Another device may have changed the rest meanwhile. */
  private changed: Partial<Choices> = {}

  onCreate() {
    AnalyticsService.setVisitedScreen('IN APP NOTIFICATIONS', 'IN_APP_NOTIFICATIONS')
    return this.load()
  }

  async load() {
    this.param = loading()
    const isKnown = await AppsyncDbService.loadPreferences()
    this.param = isKnown
      ? ready(choicesOf(g.User.userPreference?.sInAppNotification))
      : failed<Choices>('Your settings could not be loaded.')()
  }

  toggleMessages(choice: Choice, isOn: boolean) {
    this.changed[choice] = isOn
    if (this.param.data) this.param.data[choice] = isOn
  }

  async onWillLeave() {
    if (this.param.state !== 'ready') return
    const { changed } = this
    const isSaved = await AppsyncDbService.changePreferences(({ sInAppNotification }) => ({
      sInAppNotification: JSON.stringify({ ...choicesOf(sInAppNotification), ...changed }),
    }))
    if (!isSaved && Object.keys(changed).length)
      toastservice.showAtBottom('Your notification settings could not be saved.')
  }
}
