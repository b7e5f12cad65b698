import type { clsScripDetail } from '@/core/records'
import { g, type MarketEvent } from '@/core/state'
import { keyOfRow, keyOfScrip, lookUpScrips, type RowOfScrip } from '../scrips'

/** As the broker sends it: its steps are XML text, the latest first. */
type Recommendation = RowOfScrip & { sRecoDetails?: string }

const actions: Record<string, string> = { 1: 'BUY', 2: 'SELL', 3: 'TRADE' }

/** The recommendations that the app has received. */
export async function recommendations(): Promise<MarketEvent[]> {
  const received = g.globalRecoData as Recommendation[]
  const scrips = new Map((await lookUpScrips(received)).map((scrip) => [keyOfScrip(scrip), scrip]))
  return received.flatMap((recommendation) => {
    const step = latestStep(recommendation)
    const scrip = scrips.get(keyOfRow(recommendation))
    // A recommended cart of orders has a name of its own.
    const name = scrip ? nameOf(scrip) : step?.getAttribute('sFormattedReco')
    if (!step || !name) return []
    return {
      type: 'Reco',
      mktid: recommendation.nMarketSegmentId,
      token: recommendation.nToken,
      name,
      event: 'Reco',
      Desc: step.getAttribute('sFormattedReco') ?? '',
      buysell: actions[step.getAttribute('nBuySell') ?? ''],
      ...{ class: '', class2: 'z-tag event' },
    }
  })
}

const latestStep = ({ sRecoDetails = '' }: Recommendation) =>
  new DOMParser().parseFromString(sRecoDetails, 'text/xml').getElementsByTagName('RecoChild')[0]

const nameOf = (scrip: clsScripDetail) =>
  [scrip.displaySymbol, scrip.displayExpiryDate, scrip.displayStrikePrice, scrip.displayOptionType]
    .filter(Boolean)
    .join(' ')
