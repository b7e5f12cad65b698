/*
 * Answers what the app asks before a fund order: which schemes exist, on what terms they can be
 * planned, which new funds are on offer, and which adviser codes and folios can be used. A search
 * runs over listed and newly offered schemes together, and only the schemes on the wanted page are
 * turned into rows. Folios come from the client's own holdings, are narrowed to one fund house if
 * asked, and then appear once for each number.
 */
import { findScheme, houses, newFunds, schemes, type Scheme } from '../../corporate/schemes'
import { pageOf, secured, success } from '../gateway'
import { TRANSACTIONAL } from '../services'
import { offerRow, planTerms, schemeRow } from './fund-rows'
import { trading } from './requests'

/** Funds that are offered for the first time can be bought like all others. */
function everything(): Scheme[] {
  // Funds still to come are included. Their rows tell by flags what is allowed, so being listed
  // does not mean that they can be bought.
  const { current, coming } = newFunds()
  return [...schemes, ...[...current, ...coming].map(({ scheme }) => scheme)]
}

/** Whoever leaves something out does not care about it. */
function fits(scheme: Scheme, query: Record<string, string>): boolean {
  // What is given must match in full, and all of it together. Only the name may be a part, without
  // regard to case or outer spaces: " growth " finds "Some Growth Fund".
  const { amcCode, schemeType, schemeCode, txtSchemeCode, optCode, schemeName } = query
  return (
    (!amcCode || amcCode === scheme.house.code) &&
    (!schemeType || schemeType === scheme.type) &&
    (!schemeCode || schemeCode === scheme.code) &&
    (!txtSchemeCode || txtSchemeCode === scheme.textCode) &&
    (!optCode || optCode === scheme.option) &&
    (!schemeName || scheme.name.toUpperCase().includes(schemeName.trim().toUpperCase()))
  )
}

/**
 * Paths handed to `secured` carry the prefix of the service themselves, while those handed to
 * `trading` are written without it.
 */
export const routes = [
  secured('GET', `${TRANSACTIONAL}v1/mutualfund/master/scheme`, ({ query }) => {
    const found = everything().filter((scheme) => fits(scheme, query))
    // The total counts the matches before paging, so the app can tell how many are left.
    return success(pageOf(found, query.pageNo, query.pageSize, found.length).map(schemeRow), {
      metadata: { total_count: found.length },
    })
  }),
  trading('GET', 'v1/mutualfund/master/sip-scheme', ({ query }) => {
    // An unknown code gives an empty list of terms and no refusal.
    const scheme = findScheme(query.schemecode ?? '')
    return success(scheme ? planTerms(scheme) : [])
  }),
  secured('GET', `${TRANSACTIONAL}v1/mutualfund/nfo/watchlist`, () => {
    const { current, coming } = newFunds()
    return success({ CurrentNFO: current.map(offerRow), ForthComingNFO: coming.map(offerRow) })
  }),
  /** Who advised the client; "2" lets the client choose an adviser. */
  trading('GET', 'v1/mutualfund/euincode', () =>
    success({
      euin_client_detail: houses.map(({ code }, i) => ({
        sEUINCode: `E10000${i + 1}`,
        sAMCCode: code,
        nExchangeCode: 3,
        bDefault: i === 0,
      })),
      euin_broker_detail: [{ sParamValue: '2' }],
    }),
  ),
  trading('GET', 'v1/mutualfund/master/folio', ({ query }, { ledger }) =>
    success(
      ledger.funds.holdings
        .map(({ scheme, folio }) => ({ amc_code: scheme.house.code, client_account_no: folio }))
        .filter(({ amc_code }) => !query.AMCCode || query.AMCCode === amc_code)
        .filter(
          (row, i, all) => all.findIndex((one) => one.client_account_no === row.client_account_no) === i,
        ),
    ),
  ),
]
