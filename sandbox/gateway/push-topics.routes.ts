/*
 * Answers every signed-in client with the same fixed list of push topics.
 */
import { NONTRANSACTIONAL } from '@/core/constants/service-paths'
import { secured } from './gateway'

/** name | shown as | compulsory | subscribed unless the client says no */
const topics = `ZOLT_BROADCAST|Announcements|1|1
ZOLT_RESEARCH|Research calls|0|1
ZOLT_MARKET|Market news|0|0
ZOLT_IPO|New issues|0|1
ZOLT_OFFERS|Offers|0|0`

/**
 * The number is the row's place, so a row put in the middle renumbers those after it.
 * ZOLT_RESEARCH becomes number 2, not compulsory (0) but subscribed by default (1).
 */
const rows = topics.split('\n').map((row, i) => {
  const [sTopicName, sTopicDisplayName, compulsory, byDefault] = row.split('|')
  return {
    nTopicNo: i + 1,
    sTopicName,
    sTopicDisplayName,
    bSystemDefined: 0,
    bIsCompalsory: Number(compulsory),
    bIsDisplay: 1,
    bDefaultSubscribe: Number(byDefault),
  }
})

export const routes = [
  secured('GET', `${NONTRANSACTIONAL}:tenant/v1/getFCMUserTopicDetails`, () => ({
    status: true,
    result: rows,
  })),
]
