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
    path`v1/getEDISSummary/${g.User.userCode}/${quantity}/${mktSegId}/${token}/${depository}/${summaryMktSegId}` +
      (productType && path`/${productType}`),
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
    `v1/edis/summary${query({ mktSegID: exchange, token, productType })}`,
  )

export const insertEDISResponse = (response: EDISResponseRecord) =>
  post('insertEDISResponse', 'v1/insertEDISResp', response)

export const getEDISResponse = (requestRef: string) =>
  get<{ sStatus: string }>('getEDISResponse', path`v1/getEDISResponse/${requestRef}`)

export const getDPDetails = () => get<DepositoryAccount[]>('getDPDetails', 'v1/getDPDetailsEDIS/')

export const updateEDISDPHolding = (holding: object) =>
  post('updateEDISDPHolding', 'v1/setEDISHolding', holding)
