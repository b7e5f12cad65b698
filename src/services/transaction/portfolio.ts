import type { SideText } from '@/core/constants'
import { rows } from '@/core/kinds'
import { d, g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, readResult, unread, type Reset } from '../gateway'
import type { PositionConversion } from '../records'
import { holding, interopSetting, netPosition } from '../records/positions'
import { get, list, put } from './calls'

/** 0: positions of each exchange, 1: those of an instrument on two exchanges as one. */
export const getNetPositionAll = (intropStatus: 0 | 1, reset?: Reset) =>
  list(`v1/portfolio/positions/all${query({ intropStatus })}`, reset, { data: rows(netPosition) })

const productName = (product: string) => String(product).trim().toUpperCase()

/** The last three are for the position of a bracket order. */
export const positionConversion = (
  exchange: string,
  scrip_token: Numeric,
  transaction_type: SideText,
  quantity: number,
  old_product_type: string,
  new_product_type: string,
  bo_order_id: string,
  Is_Spread: Numeric = -1,
  bo_gatewayorderno: Numeric = -1,
) => {
  const conversion: PositionConversion = {
    exchange,
    scrip_token,
    transaction_type,
    quantity,
    old_product_type: productName(old_product_type),
    new_product_type: productName(new_product_type),
    bo_order_id,
    Is_Spread,
    bo_gatewayorderno,
    deviceinfo: d.GetPluginDetails(),
  }
  return put('positionConversion', 'v1/portfolio/positions', conversion, unread)
}

/** All holdings, or with an ISIN and "ALL" where the shares of one lie. Some gateways send the rows as `result`. */
export async function getHoldingsDataForWatchList(
  isin = ' ',
  type: 'HOLDINGS' | 'ALL' = 'HOLDINGS',
  reset?: Reset,
) {
  const address = path`${g.ComId}/v1/getStockView/${g.User.userId}/${g.User.groupId}/-1/${isin}/ZOLTAPI/1/${type}`
  const reply = list(address, reset, { data: rows(holding) })
  const { result } = await readResult(reply, rows(holding))
  const { data = result, ...envelope } = await reply
  return { ...envelope, data }
}

export const getIntropConfiguration = () =>
  get('getIntropConfiguration', 'v1/getInteropConfiguration', { data: rows(interopSetting) })
