import { logError } from '@/core/log'
import { g } from '@/core/state'
import { push } from '@/platform/push'
import { askForTopics, isOffered, topicOf } from '../session/push-topics'

/** Screens say on the bus which topics the phone should hear. */
export function registerTopicChangeHandler() {
  g.pubsub.subscribe('TOPIC_SUBSCRIBE', (name) => follow(name, true))
  g.pubsub.subscribe('TOPIC_CHANGED', (topics) =>
    topics?.forEach(({ TopicName, Selected }) => follow(TopicName, Number(Selected) === 1)),
  )
  g.pubsub.subscribe('TEST_PUSH', async () => {
    const { doPushBuySellAction } = await import('../public/open-recommended-order')
    await doPushBuySellAction('BUY', sample)
  })
}

/** The push service takes its time and tries again by itself; nobody waits for it. */
function follow(topic: string, wanted: boolean) {
  const name = topic.trim()
  if (!name) return
  void (wanted ? push.subscribe(name) : push.unsubscribe(name)).catch(() => undefined)
}

/** For developers: a recommendation as the push service brings it. */
const sample = {
  action: 'BUY',
  scrip: '2$53764',
  price: '3001.25',
  slprice: '3002.25',
  sqprice: '3003.25',
  recoId: '1',
  scripInfo: 'Sample',
  topicNo: '1',
  topicName: 'Sample',
  masterRecoId: '1',
  recoSubType: 'Sample',
  qty: '1',
  endTime: '',
  analysisReportURL: '',
}

/** The topics that a guest may choose from. A login brings a list of its own, which this never replaces. */
export async function getFcmUserTopicDetails() {
  const { sessionId } = g.User
  try {
    const reply = await askForTopics()
    if (!reply.status || g.User.sessionId !== sessionId || !g.User.isGuestUser) return
    const rows = (reply.result ?? []).filter((row) => isOffered(row) && Number(row.bIsCompalsary ?? 1) !== 0)
    g.lstTopicList = rows.map((row) => {
      const { bDefaultSubscribe: _, ...topic } = topicOf(row)
      return { ...topic, Selected: topic.bIsCompalsary }
    })
  } catch (error) {
    logError('AppComponent', 'getFcmUserTopicDetails', error)
  }
}
