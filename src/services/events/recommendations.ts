import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import type { clsScripDetail } from '@/core/records'
import { g, type MarketEvent } from '@/core/state'
import { callsOf, isRefused, query, readResult, replyText, unread } from '../gateway'
import type { RecommendationRow } from '../records'
import { recommendation } from '../records/reference-data'
import { keyOfRow, keyOfScrip, lookUpScrips, type RowOfScrip } from '../scrips'
import { convertXmlToJson } from './recommendation-xml'

const actions: Record<string, string> = { 1: 'BUY', 2: 'SELL', 3: 'TRADE' }
const day = 86_400_000

const { get } = callsOf('glbEvtService', () => g.Nontransactional + g.LocalComId)

export const recommendationsPerPage = 25

/**
 * One page of the broker's recommendations, the latest first, or of those for one scrip. Rejects when the gateway
 * refuses.
 */
export async function getRecommendations(pageNo = 1, scrip?: RowOfScrip) {
  const { User } = g
  const only = scrip && { mktSegId: scrip.nMarketSegmentId, token: scrip.nToken }
  // Never from the cache: a push message tells of a new one, or that one has ended.
  const address = asking(`v1/recommendations${query({ pageNo, pageSize: recommendationsPerPage, ...only })}`)
  const reply = await readResult(get('recommendations', address, unread), rows(recommendation))
  // The back office also says `false` when it has none for this client.
  const hasNone = reply.status === false && reply.result?.length === 0
  if (isRefused(reply) && !hasNone) throw new Error(replyText(reply) || 'The recommendations were refused.')
  const received = reply.result ?? []
  if (User === g.User) keep(received)
  return received
}

/** The order book names recommended carts by them, also by those that stand on a later page by now. */
function keep(rows: RecommendationRow[]) {
  const ids = new Set<unknown>(rows.map(({ sRecoId }) => sRecoId))
  g.globalRecoData = [...rows, ...g.globalRecoData.filter(({ sRecoId }) => !ids.has(sRecoId))]
}

/** Its last day is past, in India. */
export const isOver = ({ dExpiryDate }: Pick<RecommendationRow, 'dExpiryDate'>) =>
  Date.parse(`${dExpiryDate?.replaceAll('-', ' ')} 00:00 +0530`) + day <= Date.now()

/** The broker's recommendations of single scrips that are still open; guests get none. */
export async function recommendations(): Promise<MarketEvent[]> {
  if (!g.User.sessionId || g.User.isGuestUser) return []
  const received = (await getRecommendations()).filter((row) => Number(row.nToken) && !isOver(row))
  const found = await lookUpScrips(received)
  const scrips = new Map(found.map((scrip) => [keyOfScrip(scrip), scrip]))
  return received.flatMap((recommendation) => {
    const [step] = convertXmlToJson(recommendation.sRecoDetails)
    const scrip = scrips.get(keyOfRow(recommendation))
    if (!step || !scrip) return []
    return {
      type: 'Reco',
      mktid: recommendation.nMarketSegmentId,
      token: recommendation.nToken,
      name: nameOf(scrip),
      event: 'Reco',
      Desc: step.sFormattedReco ?? '',
      buysell: actions[step.nBuySell ?? ''],
      class: '',
      class2: 'z-tag event',
    }
  })
}

const nameOf = (scrip: clsScripDetail) =>
  [scrip.displaySymbol, scrip.displayExpiryDate, scrip.displayStrikePrice, scrip.displayOptionType]
    .filter(Boolean)
    .join(' ')
