/*
 * Confirms a pledge request and keeps it among the reports if it names an ISIN.
 */
import { keep, reports } from '../gateway/logging.routes'
import { decoded, escaped, page, pageAt } from './page'

export const routes = [
  /** Before a margin-funded purchase the request names a share and a quantity. */
  pageAt('pledge', ({ query }) => {
    const fields = new URLSearchParams(decoded(query.enct))
    // A field that is absent gives null. Without an ISIN nothing is kept, and the page leaves out
    // the line about the share.
    const [isin, quantity] = [fields.get('strMTF_ISIN'), fields.get('strMTF_QTY')]
    if (isin) keep(reports.pledges, { isin, quantity: Number(quantity) })
    const share = `${fields.get('strMTF_ScripName')} (${isin}): ${quantity}`
    return page(
      'Pledge holdings',
      `<p>Your depository has received your pledge request.</p>${isin ? `<p>${escaped(share)}</p>` : ''}`,
    )
  }),
]
