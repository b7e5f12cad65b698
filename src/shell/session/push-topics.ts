import { topicsIn, type TopicRow } from '@/core/common/push-topics'
import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { g, type PushTopic } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'

const isSet = (flag: TopicRow['bIsDisplay']) => Number(flag) >= 1

const askForTopics = () =>
  HttpService.getJson<{ status: unknown; result?: unknown }>(
    g.VirtualDirectory,
    `${g.Nontransactional}${g.LocalComId}v1/getFCMUserTopicDetails`,
  )

/** True for topics that the user can switch on and off. */
const isOffered = ({ bSystemDefined, bIsDisplay }: TopicRow) =>
  !isSet(bSystemDefined) && Number(bIsDisplay) !== 0

export const topicOf = (row: TopicRow): PushTopic => ({
  TopicNo: row.nTopicNo,
  TopicName: row.sTopicName,
  TopicDisplayName: row.sTopicDisplayName,
  bIsCompalsary: isSet(row.bIsCompalsory),
  bIsDisplay: isSet(row.bIsDisplay),
  Selected: isSet(row.bIsCompalsory) || isSet(row.bDefaultSubscribe),
  bDefaultSubscribe: isSet(row.bDefaultSubscribe),
})

/**
 * Loads the broker's push topics and subscribes the phone to them, according to the user's saved choices. Resolves with
 * false when they cannot be loaded.
 */
export async function notificationSubscription() {
  const { sessionId } = g.User
  try {
    const reply = await askForTopics()
    if (!reply.status || g.User.sessionId !== sessionId) return false
    const topics = topicsIn(reply.result).filter(isOffered).map(topicOf)
    g.lstTopicList = topics
    const [preference] = await AppsyncDbService.getUserPreferenceData()
    if (g.User.sessionId !== sessionId) return false
    if (preference) g.User.userPreference = preference
    const saved = savedChoices(preference?.sNotification)
    mergeChoices(saved, topics)
    if (!preference || saved.length) subscribeNotification(topics)
    return true
  } catch (error) {
    logError('AuthenticationService', 'notificationSubscription', error)
    return false
  }
}

type Choice = Pick<PushTopic, 'TopicNo' | 'Selected' | 'bDefaultSubscribe'>

/** Text that cannot be read counts as no choice. */
function savedChoices(text = ''): Choice[] {
  try {
    const choices: unknown = JSON.parse(text || '[]')
    return Array.isArray(choices) ? (choices as Choice[]) : []
  } catch {
    return []
  }
}

/** Returns what to save after one topic was switched. The saved choices may be newer than this phone's. */
export function choicesWith({ TopicNo, Selected }: PushTopic, saved: string) {
  const topics = g.lstTopicList.map((topic) => ({ ...topic }))
  mergeChoices(savedChoices(saved), topics)
  for (const topic of topics) if (topic.TopicNo === TopicNo) topic.Selected = Selected
  return JSON.stringify(topics)
}

/**
 * Applies the saved choices to `topics`. A choice counts only while the broker's default is the same as when it was
 * made.
 */
export function mergeChoices(saved: Choice[], topics: PushTopic[]) {
  for (const choice of saved) {
    const topic = topics.find(({ TopicNo }) => Number(TopicNo) === Number(choice.TopicNo))
    if (!topic) continue
    const sawThisDefault = choice.bDefaultSubscribe === topic.bDefaultSubscribe
    if (!topic.bIsCompalsary && sawThisDefault) topic.Selected = Boolean(choice.Selected)
  }
}

/** Publishes the topics; `events/push-topics.ts` passes them to the push service. */
const subscribeNotification = (topics: PushTopic[]) => void g.pubsub.publish('TOPIC_CHANGED', topics)
