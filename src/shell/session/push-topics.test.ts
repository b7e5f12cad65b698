import { expect, test } from 'vitest'
import { mergeChoices, topicOf } from './push-topics'

const row = (bIsCompalsory: number, bDefaultSubscribe: number) => ({
  nTopicNo: 1,
  sTopicName: 'news',
  sTopicDisplayName: 'News',
  bSystemDefined: 0,
  bIsDisplay: 1,
  bIsCompalsory,
  bDefaultSubscribe,
})

test.each([
  ['a topic that nobody can refuse', row(1, 0), { bDefaultSubscribe: false, Selected: false }, true],
  ['a choice against the default', row(0, 1), { bDefaultSubscribe: true, Selected: false }, false],
  ['a choice for more than the default', row(0, 0), { bDefaultSubscribe: false, Selected: true }, true],
  ['a default that has changed since', row(0, 1), { bDefaultSubscribe: false, Selected: false }, true],
  ['a choice from before there were defaults', row(0, 0), { Selected: true }, false],
])('%s', (_, topic, choice, selected) => {
  const topics = [topicOf(topic)]
  mergeChoices([{ TopicNo: 1, ...choice }], topics)
  expect(topics[0]!.Selected).toBe(selected)
})
