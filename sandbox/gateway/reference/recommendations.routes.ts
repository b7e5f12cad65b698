import { spelledDay } from '../../clock'
import { recommendations, type Recommendation } from '../../corporate/recommendations'
import { pageOf } from '../gateway'
import { setting, withAddresses } from '../masters'
import { reference, result } from './reference'

const quoted = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;')

const xml = (details: Recommendation['details']) =>
  `<Reco>${details
    .map((detail) => {
      const attributes = Object.entries(detail).map(([name, value]) => `${name}="${quoted(value)}"`)
      return `<RecoChild ${attributes.join(' ')}/>`
    })
    .join('')}</Reco>`

const row = (total: number) => (one: Recommendation) => ({
  sRecoId: one.id,
  nMarketSegmentId: one.share?.nMarketSegmentId ?? 0,
  nToken: one.share?.nToken ?? 0,
  sSymbol: one.share?.sSymbol ?? '',
  exchange: one.share?.ExchangeSegment ?? '',
  transaction_type: one.buys ? 'BUY' : 'SELL',
  sRecoTag: one.tag,
  dRecoDate: spelledDay(one.at),
  dExpiryDate: spelledDay(one.until),
  sRecoDetails: xml(one.details),
  nTotalNoRecords: total,
})

export const routes = [
  /** All of them, or those for one scrip. */
  reference('GET', 'v1/recommendations', ({ query: { pageNo, pageSize, mktSegId, token } }) => {
    const all = recommendations().filter(
      ({ share }) =>
        !token || (String(share?.nToken) === token && String(share?.nMarketSegmentId) === mktSegId),
    )
    return result(pageOf(all, pageNo, pageSize, 25).map(row(all.length)))
  }),
  reference('GET', 'v1/getSsoLinks', ({ headers }) =>
    result(JSON.parse(withAddresses(setting('APP_SSO_LINKS') || '[]', headers))),
  ),
]
