import { asking } from '@/core/http'
import { g } from '@/core/state'
import type { DepositoryAccount } from '@/core/records'
import type { Numeric } from '@/market/numbers'
import { path, query } from '../gateway'
import type {
  EDISMultiScripRequest,
  EDISResponseRecord,
  EDISRevokeSummary,
  EDISScrip,
  EDISSummary,
} from '../records'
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
  get<EDISSummary>(
    'getEDISSummaryDetails',
    asking(
      path`v1/getEDISSummary/${g.User.userCode}/${quantity}/${mktSegId}/${token}/${depository}/${summaryMktSegId}` +
        (productType && path`/${productType}`),
    ),
  )

export const getEDISMultiScripSummaryDetails = (sales: EDISMultiScripRequest) =>
  post<EDISSummary<Pick<EDISScrip, 'ISIN' | 'nSettlementType'>[]>>(
    'getEDISMultiScripSummaryDetails',
    'v1/getEDISMultiScripSummaryDetails',
    sales,
  )

/** Here the segment goes by the exchange's name; -1 without a scrip. */
export const getEDISRevokeSummary = (exchange: Numeric, token: Numeric, productType: string) =>
  get<EDISRevokeSummary>(
    'getEDISRevokeSummary',
    asking(`v1/edis/summary${query({ mktSegID: exchange, token, productType })}`),
  )

export const insertEDISResponse = (response: EDISResponseRecord) =>
  post('insertEDISResponse', 'v1/insertEDISResp', response)

/** Tells the gateway under which authorisation an order was placed. */
export const updateEDISRefNo = (orderId: Numeric, reference: string) =>
  get('updateEDISRefNo', g.LocalComId + path`${g.versionId}/updateEDISRefNo/${orderId}/${reference}`)

export const getEDISResponse = (requestRef: string) =>
  get<{ sStatus: string }>('getEDISResponse', path`v1/getEDISResponse/${requestRef}`)

export const getDPDetails = () => get<DepositoryAccount[]>('getDPDetails', 'v1/getDPDetailsEDIS/')

export const updateEDISDPHolding = (holding: object) =>
  post('updateEDISDPHolding', 'v1/setEDISHolding', holding)
