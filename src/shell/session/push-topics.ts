import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { g, type PushTopic } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'

type Flag = number | string | boolean | null

export interface TopicRow {
  nTopicNo: number
  sTopicName: string
  sTopicDisplayName: string
  bSystemDefined: Flag
  bIsCompalsory: Flag
  bIsCompalsary?: Flag
  bIsDisplay: Flag
  bDefaultSubscribe?: Flag
}

const isSet = (flag: Flag | undefined) => Number(flag) >= 1

export const askForTopics = () =>
  HttpService.getJson<{ status: unknown; result?: TopicRow[] }>(
    g.VirtualDirectory,
    `${g.Nontransactional}${g.LocalComId}v1/getFCMUserTopicDetails`,
  )

/** True for topics that the user can switch on and off. */
export const isOffered = ({ bSystemDefined, bIsDisplay }: TopicRow) =>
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

/** Subscribes the phone to the broker's push topics, according to the user's saved choices. */
export async function notificationSubscription() {
  const { sessionId } = g.User
  try {
    const reply = await askForTopics()
    if (!reply.status || g.User.sessionId !== sessionId) return
    const topics = (reply.result ?? []).filter(isOffered).map(topicOf)
    g.lstTopicList = topics
    const [preference] = await AppsyncDbService.getUserPreferenceData()
    if (g.User.sessionId !== sessionId) return
    if (!preference) return subscribeNotification(topics)
    g.User.userPreference = preference
    const saved = savedChoices(preference.sNotification)
    if (!saved.length) return
    mergeChoices(saved, topics)
    subscribeNotification(topics)
  } catch (error) {
    logError('AuthenticationService', 'notificationSubscription', error)
  }
}

type Choice = Pick<PushTopic, 'TopicNo' | 'Selected' | 'bDefaultSubscribe'>

function savedChoices(text: string): Choice[] {
  const choices: unknown = text ? JSON.parse(text) : []
  return Array.isArray(choices) ? (choices as Choice[]) : []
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
export const subscribeNotification = (topics: PushTopic[]) => void g.pubsub.publish('TOPIC_CHANGED', topics)
