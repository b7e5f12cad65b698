/*
 * Tells the app whether shares have to be released at the depository before a sale, and what can
 * be released or taken back. The figures come from the client's ledger by way of coverOf, and
 * limits and settlement from the client's depositoryRules. A request for one sale or a whole cart
 * goes through obstacle first, and leads either to a refusal or to a summary with one row per
 * share. The routes that receive the depository's response only log it; the ledger's
 * authorisations decide what counts as released.
 */
import type { Client } from '../../accounts/client'
import { canRevoke, coverOf, uncovered } from '../../exchange/authorisations'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segments } from '../../market/segments'
import { depositoryRows } from '../authentication/login-reply'
import { fieldsOf, listOf, numberOf, success, textOf } from '../gateway'
import { keep, reports } from '../logging.routes'
import { byMask } from '../reference/reference'
import { TENANT } from '../tenant'
import { trading } from './requests'

function quantityRow({ ledger, depositoryRules }: Client, instrument: Instrument) {
  const { held, boughtToday, approved, covered } = coverOf(ledger, instrument)
  // Only what is held and not yet approved can still be requested: with 60 held and 20 approved,
  // 40. The floor of 0 matters when approvals exceed the holding.
  return {
    sISINCode: instrument.sISINCode,
    // Searched in capitals.
    sSecurityDesc: instrument.sSecurityDesc.toUpperCase(),
    nSettlementType: depositoryRules.settlement,
    eDISRequestQty: Math.max(0, held - approved),
    // Today's purchases are sold without an authorisation.
    eDISCheckQty: covered + boughtToday,
    eDISDPQty: held,
    ApprovedQuantity: approved,
    // Like all the others it counts shares on offer and those sold today: they are still at the depository.
    TotalFreeQty: held + boughtToday,
    TodayFreeQty: boughtToday,
    ClosePrice: prices.close(instrument),
    RevokeAllow: canRevoke(ledger, instrument) ? 1 : 0,
  }
}

/**
 * Shares released together carry the same request, so the set counts them as one transaction,
 * while the value used up adds all of them.
 */
function validation({ ledger, depositoryRules: limits }: Client) {
  const given = ledger.authorisations
  return {
    UserTranCount: new Set(given.map(({ request }) => request)).size,
    MaxTranCount: limits.requests,
    PerDayTransactionvalue: limits.day,
    ValueUtilized: given.reduce((sum, { value }) => sum + value, 0),
    Singletrans: limits.request,
    DPCheck: limits.dpCheck,
  }
}

/** A segment's bit, or the number that stands for all cash markets together. */
const shareAt = (segment: unknown, token: unknown): Instrument | undefined =>
  byMask(segment, token) ??
  [segments.nse, segments.bse].map(({ id }) => instruments.find(id, textOf(token))).find(Boolean)

/** Why a sale needs no authorisation, or gets none; "" when it needs one. */
function obstacle(client: Client, share: Instrument | undefined, quantity: number): string | null {
  // The order of the checks decides which code is reported: no depository account, then nothing
  // owned, then too little free. With 60 free shares a sale of 61 gives EDIS02. After that, null
  // means that the quantity is covered already.
  if (!client.depository.account) return 'EDIS03'
  const { held, boughtToday, free } = share
    ? coverOf(client.ledger, share)
    : { held: 0, boughtToday: 0, free: 0 }
  if (!share || held + boughtToday === 0) return 'EDIS01'
  if (quantity > free) return 'EDIS02'
  return uncovered(client.ledger, share, quantity) ? '' : null
}

/**
 * The outer status is "Success" even here; the app has to look at ResponseStatus. A null code
 * means that there is nothing to authorise, not that something failed.
 */
const refused = (ErrorCode: string | null, DPDetail: unknown) => ({
  status: 'Success',
  data: { ResponseStatus: false, ErrorCode, DPDetail, DPQtyTable: [], EDISCDSLValidation: [] },
})

const summary = (client: Client, shares: readonly Instrument[], DPDetail: unknown) => ({
  status: 'Success',
  data: {
    ResponseStatus: true,
    ErrorCode: null,
    DPDetail,
    DPQtyTable: shares.map((share) => quantityRow(client, share)),
    EDISCDSLValidation: [validation(client)],
  },
})

const held = ({ ledger }: Client) => ledger.holdings.map(({ instrument }) => instrument)

function forSale(client: Client, { quantity, segment, token }: Record<string, string>) {
  const { settlement: nSettlementType, listsAll } = client.depositoryRules
  const noScrip = { ISIN: '', QuantityToHold: 0, SecurityDescription: '', nSettlementType }
  // Token -1 asks for all holdings and not for a certain sale, so no obstacle is looked for.
  if (token === '-1') return summary(client, held(client), noScrip)
  const share = shareAt(segment, token)
  const found = obstacle(client, share, numberOf(quantity))
  // Only an empty string goes on. Both an error code and null, for a sale already covered, end
  // here.
  if (found !== '' || !share) return refused(found, noScrip)
  // The share asked for is left out of the others by its ISIN and put last, so it appears once
  // even if it is held.
  const others = listsAll ? held(client).filter(({ sISINCode }) => sISINCode !== share.sISINCode) : []
  return summary(client, [...others, share], {
    ISIN: share.sISINCode,
    // As many as were asked for.
    QuantityToHold: -1,
    SecurityDescription: share.sSecurityDesc,
    nSettlementType,
  })
}

function forCart(client: Client, body: unknown) {
  const sales = listOf(fieldsOf(body).scripDetails).map((one) => {
    const { sellQty, mktSegID, token } = fieldsOf(one)
    return { share: shareAt(mktSegID, token), quantity: numberOf(sellQty) }
  })
  // Several sales of one share are covered together.
  const wanted = sales.map(({ share }) => {
    const same = sales.filter((sale) => sale.share?.sISINCode === share?.sISINCode)
    return {
      share,
      found: obstacle(
        client,
        share,
        same.reduce((sum, { quantity }) => sum + quantity, 0),
      ),
    }
  })
  // Both "" and null are falsy, so this finds real error codes only. The first one refuses the
  // whole cart, whereas sales that are covered already are merely left out below.
  const fault = wanted.find(({ found }) => found)
  if (fault) return refused(fault.found, [])
  const shares = wanted.flatMap(({ share, found }) => (share && found === '' ? [share] : []))
  if (!shares.length) return refused(null, [])
  // The map leaves one row per ISIN, while the details keep an entry for every sale that needs a
  // release.
  return summary(
    client,
    [...new Map(shares.map((share) => [share.sISINCode, share])).values()],
    shares.map(({ sISINCode }) => ({ ISIN: sISINCode, nSettlementType: client.depositoryRules.settlement })),
  )
}

const summaryPath = 'v1/getEDISSummary/:user/:quantity/:segment/:token/:depository/:summarySegment'

/**
 * Registers the same handler with and without a product at the end of the path; the product has no
 * influence on the answer.
 */
export const routes = [
  ...['', '/:product'].map((product) =>
    trading('GET', `${summaryPath}${product}`, ({ params }, client) => forSale(client, params)),
  ),
  trading('POST', 'v1/getEDISMultiScripSummaryDetails', ({ body }, client) => forCart(client, body)),
  /** What could be taken back. */
  trading('GET', 'v1/edis/summary', ({ query }, client) => {
    // Without a share to narrow by, for token -1 or one that finds nothing, all holdings are
    // listed.
    const asked = query.token === '-1' ? undefined : shareAt(undefined, query.token)
    const rows = held(client)
      .filter(({ sISINCode }) => !asked || sISINCode === asked.sISINCode)
      .map((share) => quantityRow(client, share))
    return { status: 'Success', data: { edis_summary: rows, DPQtyTable: rows, DPDetail: null } }
  }),
  trading('POST', 'v1/insertEDISResp', ({ body }) => {
    keep(reports.depository, fieldsOf(body))
    return success()
  }),
  trading('POST', 'v1/setEDISHolding', () => success()),
  trading('GET', `${TENANT}/v1/updateEDISRefNo/:order/:ref`, ({ params }) => {
    keep(reports.depository, { orderId: params.order, ref: params.ref })
    return success()
  }),
  trading('GET', 'v1/getEDISResponse/:ref', ({ params }, { ledger }) => {
    // The app may ask by the depository's reference or by the id it gave the request itself, so
    // either one matches.
    const given = ledger.authorisations.some(({ ref, requestId }) =>
      [ref, requestId].includes(params.ref ?? ''),
    )
    return { status: 'SUCCESS', data: { sStatus: given ? 'SUCCESS' : 'FAILED' } }
  }),
  trading('GET', 'v1/getDPDetailsEDIS/', ({ headers }, client) => success(depositoryRows(client, headers))),
]
