import { spelledDay } from '../../clock'
import { recommendations, type Recommendation } from '../../corporate/recommendations'
import { pageOf } from '../gateway'
import { withAddresses } from '../masters'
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

const links: readonly [name: string, page: string, opentype: number][] = [
  ['Back office', 'backoffice/reports', 2],
  ['Pledge holdings', 'pledge', 1],
  ['Know your client', 'kyc-form', 0],
]

export const routes = [
  /** All of them, or those for one scrip. */
  reference('GET', 'v1/recommendations', ({ query: { pageNo, pageSize, mktSegId, token } }) => {
    const all = recommendations().filter(
      ({ share }) =>
        !token || (String(share?.nToken) === token && String(share?.nMarketSegmentId) === mktSegId),
    )
    return result(pageOf(all, pageNo, pageSize, 25).map(row(all.length)))
  }),
  /** Services of others in which the client is signed in at once. */
  reference('GET', 'v1/getSsoLinks', ({ headers }) =>
    result(
      links.map(([menuname, page, opentype]) => ({
        menuname,
        action: { url: withAddresses(`{http}/pages/${page}`, headers) },
        opentype,
      })),
    ),
  ),
]
