import { asking } from '@/core/http'
import { maybe, record, rows, text } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, unread } from '../gateway'
import type { EDISMultiScripRequest, EDISResponseRecord } from '../records'
import { edisCartScrip, edisRevokeSummary, edisScrip, edisSummary } from '../records/depository'
import { depositoryAccount } from '../records/login'
import { get, post } from './calls'

// The depository changes these figures without a request of the app, so they never come from the reply cache.

/** For one sale, or with -1 for segment and token for all holdings. `productType` is empty but for margin funding. */
export const getEDISSummaryDetails = (
  quantity: Numeric,
  mktSegId: Numeric,
  token: Numeric,
  depository: string,
  summaryMktSegId: Numeric,
  productType: string,
) =>
  get(
    'getEDISSummaryDetails',
    asking(
      path`v1/getEDISSummary/${g.User.userCode}/${quantity}/${mktSegId}/${token}/${depository}/${summaryMktSegId}` +
        (productType && path`/${productType}`),
    ),
    { data: edisSummary(maybe(edisScrip)) },
  )

export const getEDISMultiScripSummaryDetails = (sales: EDISMultiScripRequest) =>
  post('getEDISMultiScripSummaryDetails', 'v1/getEDISMultiScripSummaryDetails', sales, {
    data: edisSummary(rows(edisCartScrip)),
  })

/** Here the segment goes by the exchange's name; -1 without a scrip. */
export const getEDISRevokeSummary = (exchange: Numeric, token: Numeric, productType: string) =>
  get('getEDISRevokeSummary', asking(`v1/edis/summary${query({ mktSegID: exchange, token, productType })}`), {
    data: edisRevokeSummary,
  })

export const insertEDISResponse = (response: EDISResponseRecord) =>
  post('insertEDISResponse', 'v1/insertEDISResp', response, unread)

/** Tells the gateway under which authorisation an order was placed. */
export const updateEDISRefNo = (orderId: Numeric, reference: string) =>
  get('updateEDISRefNo', g.LocalComId + path`${g.versionId}/updateEDISRefNo/${orderId}/${reference}`, unread)

export const getEDISResponse = (requestRef: string) =>
  get('getEDISResponse', asking(path`v1/getEDISResponse/${requestRef}`), { data: record({ sStatus: text }) })

export const getDPDetails = () =>
  get('getDPDetails', 'v1/getDPDetailsEDIS/', { data: rows(depositoryAccount) })

export const updateEDISDPHolding = (holding: object) =>
  post('updateEDISDPHolding', 'v1/setEDISHolding', holding, unread)
