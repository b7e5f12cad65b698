import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, readList, unread, withDevice } from '../gateway'
import type { EQSIPRequest } from '../records'
import { sipDetails, sipScrips, sipSettings } from '../records/equity-sips'
import { placedOrder } from '../records/orders'
import { get, post, put, unmarked } from './calls'

export const getEQSIPSettingDetails = () =>
  get('getEQSIPSettingDetails', 'v1/eqsipSettingDetails', { data: sipSettings })

export const getEQSIPScripMaster = () =>
  get('getEQSIPScripMaster', 'v1/eqsipScripMaster', { data: sipScrips })

/** A new plan, or with its `sip_id` a changed one. */
export const placeEQSIPOrder = (plan: EQSIPRequest) =>
  unmarked(
    post(
      'placeEQSIPOrder',
      `v1/orders/eqsip${query({ product_source: settings.productSource })}`,
      withDevice(plan),
      { data: placedOrder },
    ),
  )

/** The plan as it is now, with its instalments. A failure is for the caller to report. */
export const getEQSIPOrderDetails = (sipId: string) =>
  readList(g.Transactional + path`v1/eqsipOrderDetails/${sipId}`, 'true', { data: sipDetails })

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
  unmarked(
    put(
      'updateEQSIPOrder',
      path`v1/orders/eqsip/${sipId}/${status}/${symbol}/${transactionType}/${investmentType}/${investedQtyOrVal}` +
        query({ product_source: settings.productSource, newStatusId }),
      undefined,
      unread,
    ),
  )
