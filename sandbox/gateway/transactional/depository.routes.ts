import type { Client } from '../../accounts/client'
import { canRevoke, coverOf, uncovered } from '../../exchange/authorisations'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segments } from '../../market/segments'
import { fieldsOf, listOf, numberOf, success, textOf } from '../gateway'
import { depositoryRows } from '../authentication/login-reply'
import { byMask } from '../reference/reference'
import { TENANT } from '../tenant'
import { trading } from './requests'

/** Shares that were settled; the other kind of settlement ended long ago. */
const SETTLEMENT = 1
const limits = { requests: 10, day: 50_000_000, request: 20_000_000 }

function quantityRow({ ledger }: Client, instrument: Instrument) {
  const { held, boughtToday, free, approved, covered } = coverOf(ledger, instrument)
  return {
    sISINCode: instrument.sISINCode,
    // Searched in capitals.
    sSecurityDesc: instrument.sSecurityDesc.toUpperCase(),
    nSettlementType: SETTLEMENT,
    eDISRequestQty: Math.max(0, held - approved),
    eDISCheckQty: covered,
    eDISDPQty: held,
    ApprovedQuantity: approved,
    TotalFreeQty: free,
    TodayFreeQty: boughtToday,
    ClosePrice: prices.close(instrument),
    RevokeAllow: canRevoke(ledger, instrument) ? 1 : 0,
  }
}

function validation({ ledger }: Client) {
  const given = ledger.authorisations
  return {
    UserTranCount: new Set(given.map(({ at }) => at)).size,
    MaxTranCount: limits.requests,
    PerDayTransactionvalue: limits.day,
    ValueUtilized: given.reduce((sum, { value }) => sum + value, 0),
    Singletrans: limits.request,
    DPCheck: 1,
  }
}

/** A segment's bit, or the number that stands for all cash markets together. */
const shareAt = (segment: unknown, token: unknown): Instrument | undefined =>
  byMask(segment, token) ??
  [segments.nse, segments.bse].map(({ id }) => instruments.find(id, textOf(token))).find(Boolean)

/** Why a sale needs no authorisation, or gets none; "" when it needs one. */
function obstacle(client: Client, share: Instrument | undefined, quantity: number): string | null {
  if (!client.depository.account) return 'EDIS03'
  const { held, boughtToday, free } = share
    ? coverOf(client.ledger, share)
    : { held: 0, boughtToday: 0, free: 0 }
  if (!share || held + boughtToday === 0) return 'EDIS01'
  if (quantity > free) return 'EDIS02'
  return uncovered(client.ledger, share, quantity) ? '' : null
}

const noScrip = { ISIN: '', QuantityToHold: 0, SecurityDescription: '', nSettlementType: SETTLEMENT }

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
  if (token === '-1') return summary(client, held(client), noScrip)
  const share = shareAt(segment, token)
  const found = obstacle(client, share, numberOf(quantity))
  if (found !== '' || !share) return refused(found, noScrip)
  return summary(client, [share], {
    ISIN: share.sISINCode,
    // As many as were asked for.
    QuantityToHold: -1,
    SecurityDescription: share.sSecurityDesc,
    nSettlementType: SETTLEMENT,
  })
}

function forCart(client: Client, body: unknown) {
  const wanted = listOf(fieldsOf(body).scripDetails).map((one) => {
    const { sellQty, mktSegID, token } = fieldsOf(one)
    const share = shareAt(mktSegID, token)
    return { share, found: obstacle(client, share, numberOf(sellQty)) }
  })
  const fault = wanted.find(({ found }) => found)
  if (fault) return refused(fault.found, [])
  const shares = wanted.flatMap(({ share, found }) => (share && found === '' ? [share] : []))
  if (!shares.length) return refused(null, [])
  return summary(
    client,
    shares,
    shares.map(({ sISINCode }) => ({ ISIN: sISINCode, nSettlementType: SETTLEMENT })),
  )
}

const summaryPath = 'v1/getEDISSummary/:user/:quantity/:segment/:token/:depository/:summarySegment'

export const routes = [
  ...['', '/:product'].map((product) =>
    trading('GET', `${summaryPath}${product}`, ({ params }, client) => forSale(client, params)),
  ),
  trading('POST', 'v1/getEDISMultiScripSummaryDetails', ({ body }, client) => forCart(client, body)),
  /** What could be taken back. */
  trading('GET', 'v1/edis/summary', ({ query }, client) => {
    const asked = query.token === '-1' ? undefined : shareAt(undefined, query.token)
    const rows = held(client)
      .filter(({ sISINCode }) => !asked || sISINCode === asked.sISINCode)
      .map((share) => quantityRow(client, share))
    return { status: 'Success', data: { edis_summary: rows, DPQtyTable: rows, DPDetail: null } }
  }),
  trading('POST', 'v1/insertEDISResp', () => success()),
  trading('POST', 'v1/setEDISHolding', () => success()),
  trading('GET', `${TENANT}/v1/updateEDISRefNo/:order/:ref`, () => success()),
  trading('GET', 'v1/getEDISResponse/:ref', ({ params }, { ledger }) => {
    const given = ledger.authorisations.some(({ ref, requestId }) =>
      [ref, requestId].includes(params.ref ?? ''),
    )
    return { status: 'SUCCESS', data: { sStatus: given ? 'SUCCESS' : 'FAILED' } }
  }),
  trading('GET', 'v1/getDPDetailsEDIS/', ({ headers }, client) => success(depositoryRows(client, headers))),
]
