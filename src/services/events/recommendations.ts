import type { clsScripDetail } from '@/core/records'
import { g, type MarketEvent } from '@/core/state'
import { callsOf, query, type ApiResponse } from '../gateway'
import type { RecommendationRow } from '../records'
import { keyOfRow, keyOfScrip, lookUpScrips } from '../scrips'
import { convertXmlToJson } from './recommendation-xml'

const actions: Record<string, string> = { 1: 'BUY', 2: 'SELL', 3: 'TRADE' }
const day = 86_400_000

const { get } = callsOf('glbEvtService', () => g.Nontransactional + g.LocalComId)

/** The latest ones; the order book names recommended carts by them. */
async function receive() {
  const { User } = g
  const address = `v1/recommendations${query({ pageNo: 1, pageSize: 25 })}`
  const reply: ApiResponse & { result?: RecommendationRow[] } = await get('recommendations', address)
  const rows = reply.result ?? []
  if (User === g.User) g.globalRecoData = rows
  return rows
}

const isOver = ({ dExpiryDate }: RecommendationRow) =>
  Date.parse(`${dExpiryDate?.replaceAll('-', ' ')} 00:00 +0530`) + day <= Date.now()

/** The broker's recommendations of single scrips that are still open; guests get none. */
export async function recommendations(): Promise<MarketEvent[]> {
  if (!g.User.sessionId || g.User.isGuestUser) return []
  const received = (await receive()).filter((row) => Number(row.nToken) && !isOver(row))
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
