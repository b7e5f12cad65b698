import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g, type PushTopic } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { choicesWith, notificationSubscription } from '@/shell/public/user/push-topics'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** Which push topics this phone receives. */
export class PushNotificationsPage extends Screen {
  topicList: Loaded<PushTopic[]> = loading()

  onCreate() {
    void AnalyticsService.setVisitedScreen('PUSH NOTIFICATIONS', 'PUSH_NOTIFICATIONS')
    return this.load()
  }

  /** The login has usually loaded them. */
  async load() {
    this.topicList = loading()
    const isLoaded = g.lstTopicList.length > 0 || (await notificationSubscription())
    this.topicList = isLoaded
      ? ready(g.lstTopicList)
      : failed<PushTopic[]>('Your push topics could not be loaded.')()
  }

  /** The phone follows at once. The choice is saved for the next login, and for the user's other phones. */
  async topicSelect(isOn: boolean, { TopicNo }: PushTopic) {
    const topic = g.lstTopicList.find((one) => one.TopicNo === TopicNo)
    if (!topic || topic.bIsCompalsary) return
    topic.Selected = isOn
    const changed = { ...topic }
    g.pubsub.publish('TOPIC_CHANGED', [changed])
    const isSaved = await AppsyncDbService.changePreferences(({ sNotification }) => ({
      sNotification: choicesWith(changed, sNotification),
    }))
    if (!isSaved) toastservice.showAtBottom('Your notification settings could not be saved.')
  }
}
