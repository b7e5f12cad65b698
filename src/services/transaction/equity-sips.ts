import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query, readList, withDevice } from '../gateway'
import type { EQSIPOrderRow, EQSIPRequest, EQSIPScripList, EQSIPSettings, PlacedOrder } from '../records'
import { get, post, put } from './calls'

export const getEQSIPSettingDetails = () =>
  get<EQSIPSettings>('getEQSIPSettingDetails', 'v1/eqsipSettingDetails')

export const getEQSIPScripMaster = () => get<EQSIPScripList>('getEQSIPScripMaster', 'v1/eqsipScripMaster')

/** A new plan, or with its `sip_id` a changed one. */
export const placeEQSIPOrder = (plan: EQSIPRequest) =>
  post<PlacedOrder>(
    'placeEQSIPOrder',
    `v1/orders/eqsip${query({ product_source: settings.productSource })}`,
    withDevice(plan),
  )

/** A failure is for the caller to report. */
export const getEQSIPOrderDetails = (sipId: string) =>
  readList<EQSIPOrderRow>(g.Transactional + path`v1/eqsipOrderDetails/${sipId}`)

/** Takes the plan's own fields and the state that it is to have; "DEACTIVATED" stops it for good. */
export const updateEQSIPOrder = (
  sipId: string,
  status: string,
  symbol: string,
  transactionType: string,
  investmentType: string,
  investedQtyOrVal: Numeric,
  newStatusId = '',
) =>
  put(
    'updateEQSIPOrder',
    path`v1/orders/eqsip/${sipId}/${status}/${symbol}/${transactionType}/${investmentType}/${investedQtyOrVal}` +
      query({ product_source: settings.productSource, newStatusId }),
  )
