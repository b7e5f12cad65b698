import { g } from '@/core/state'
import { push } from '@/platform/push'

/** Subscribes the phone to the push topics that screens publish on the bus. */
export function registerTopicChangeHandler() {
  g.pubsub.subscribe('TOPIC_SUBSCRIBE', (name) => follow(name, true))
  g.pubsub.subscribe('TOPIC_CHANGED', (topics) =>
    topics?.forEach(({ TopicName, Selected }) => follow(TopicName, Number(Selected) === 1)),
  )
  g.pubsub.subscribe('TEST_PUSH', async () => {
    const { doPushBuySellAction } = await import('@/orderentry/public/open-recommended-order')
    await doPushBuySellAction('BUY', sample)
  })
}

/** Not awaited: the push service is slow and retries by itself. */
function follow(topic: string, wanted: boolean) {
  const name = topic.trim()
  if (!name) return
  void (wanted ? push.subscribe(name) : push.unsubscribe(name)).catch(() => undefined)
}

/** For developers: a sample recommendation in the push service's format. */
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
