import type { HttpService } from '@/core/http'
import { id, record, rows, text, type Kind, type Read } from '@/core/kinds'
import { faults } from '@/core/screen/guard'
import { g, type PushTopic } from '@/core/state'

type Flag = number | string | boolean | null | undefined
/** Flags stay as they come: some count when they are missing. */
const asGiven = ((value) => value) as Kind<Flag>

/** A topic of the push service, as the broker offers it. */
export const topicRow = record({
  nTopicNo: id,
  sTopicName: text,
  sTopicDisplayName: text,
  bSystemDefined: asGiven,
  bIsCompalsory: asGiven,
  bIsDisplay: asGiven,
  bDefaultSubscribe: asGiven,
})
export type TopicRow = Read<typeof topicRow>

/** A phone can subscribe to a topic only by its name. */
export const topicsIn = (list: unknown) => rows(topicRow)(list).filter(({ sTopicName }) => sTopicName)

/** The part of an older preference document that lists the chosen topics. */
interface ChosenTopics {
  preferencedoc?: { FCMTopicList?: (number | string)[] }[]
}

const isSet = (flag: Flag) => parseInt(String(Number(flag)), 10) > 0

/** Reads the tenant's push topics and publishes which of them the client wants. */
export async function subscribePushTopic(
  http: typeof HttpService,
  publishes: boolean,
  _unused: unknown,
  preference?: ChosenTopics,
) {
  const fail = (error: unknown) =>
    faults.report({ cls: 'clsCommonMethods', method: 'subscribePushTopic', error })
  try {
    const path = `${g.LocalComId}v1/getFCMUserTopicDetails`
    const reply = await http.getJson<{ status: unknown; result?: unknown }>(
      g.VirtualDirectory + g.Nontransactional,
      path,
    )
    if (!reply.status) return fail('stp return 0 records')
    if (!publishes || !preference?.preferencedoc) return
    const chosen = (preference.preferencedoc[0]?.FCMTopicList ?? []).map(Number)
    const topics = topicsIn(reply.result)
      .filter((row) => Number(row.bSystemDefined) !== 1 || row.sTopicName.toLowerCase() === 'registered')
      .map((row): PushTopic => {
        const compulsory = isSet(row.bIsCompalsory)
        return {
          TopicNo: row.nTopicNo,
          TopicName: row.sTopicName,
          TopicDisplayName: row.sTopicDisplayName,
          bIsCompalsary: compulsory,
          bIsDisplay: isSet(row.bIsDisplay),
          Selected: compulsory || chosen.includes(Number(row.nTopicNo)),
        }
      })
    g.pubsub.publish('TOPIC:CHANGED', {
      Sub: topics.filter((topic) => topic.Selected),
      Unsub: topics.filter((topic) => !topic.Selected),
    })
  } catch (error) {
    fail(error)
  }
}
