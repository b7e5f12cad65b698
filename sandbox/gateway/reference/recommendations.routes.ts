/*
 * Serves recommendations page by page, each with its steps packed into one XML text. The list is
 * filtered first, then cut into a page, and only that page is turned into rows.
 */
import { spelledDay } from '../../clock'
import { recommendations, type Recommendation } from '../../corporate/recommendations'
import type { Call } from '../../http/router'
import { pageOf } from '../gateway'
import { withAddresses } from '../masters'
import { reference, result } from './reference'

/**
 * The ampersand has to be first; otherwise the one in a fresh `&quot;` would be replaced again.
 */
const quoted = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;')

const xml = (details: Recommendation['details']) =>
  `<Reco>${details
    .map((detail) => {
      const attributes = Object.entries(detail).map(([name, value]) => `${name}="${quoted(value)}"`)
      return `<RecoChild ${attributes.join(' ')}/>`
    })
    .join('')}</Reco>`

/**
 * Takes what is the same for the whole answer first, so that the rest can be handed to `map`.
 */
const row = (total: number, headers: Call['headers']) => (one: Recommendation) => ({
  sRecoId: one.id,
  nMarketSegmentId: one.scrip?.nMarketSegmentId ?? 0,
  nToken: one.scrip?.nToken ?? 0,
  sSymbol: one.scrip?.sSymbol ?? '',
  exchange: one.scrip?.ExchangeSegment ?? '',
  transaction_type: one.buys ? 'BUY' : 'SELL',
  sRecoTag: one.tag,
  dRecoDate: spelledDay(one.at),
  dExpiryDate: spelledDay(one.until),
  sRecoDetails: withAddresses(xml(one.details), headers),
  nTotalNoRecords: total,
})

export const routes = [
  /** All of them, or those for one scrip. */
  reference('GET', 'v1/recommendations', ({ headers, query: { pageNo, pageSize, mktSegId, token } }) => {
    // Without a token the segment is ignored. With one, both must match, which leaves out
    // recommendations without a scrip.
    const all = recommendations().filter(
      ({ scrip }) =>
        !token || (String(scrip?.nToken) === token && String(scrip?.nMarketSegmentId) === mktSegId),
    )
    // The total counts all that matched, not just this page.
    return result(pageOf(all, pageNo, pageSize, 25).map(row(all.length, headers)))
  }),
]
