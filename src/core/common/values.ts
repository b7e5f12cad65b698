import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { twoDigits } from './names'

export const isEmpty = (value: unknown) => value == null || value === ''

/** Has the price no more decimals than allowed? */
export const DecDigits = (price: string | number, decimals: number) =>
  (String(price).split('.')[1]?.length ?? 0) <= decimals

/** Does a row lie, in part at least, within the visible band? All four in pixels from the same edge. */
export const isScrolledIntoView = (viewTop: number, viewBottom: number, top: number, bottom: number) =>
  bottom > viewTop && top < viewBottom

/** The id of a watchlist that a guest makes: the moment, as yyMMddHHmmss. */
export function getWatchlistId(now = new Date()) {
  const parts = [now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]
  return Number(String(now.getFullYear()).slice(-2) + parts.map(twoDigits).join(''))
}

type NetPosition = Partial<
  Record<
    'net_price' | 'net_quantity' | 'buy_quantity' | 'sell_quantity' | 'avg_buy_price' | 'avg_sell_price',
    string | number
  >
>

/** The price that the broker wants shown beside a position's quantity. */
export function getNetPositionNetPrice(position: NetPosition) {
  if (Number(position.net_quantity) === 0) return '0.00'
  if (!settings.showsAverageAsNetPrice) return position.net_price
  const isLong = Number(position.buy_quantity) > Number(position.sell_quantity)
  return isLong ? position.avg_buy_price : position.avg_sell_price
}

const paymentStatus: Record<string, string> = {
  [c.C_S_IPO_PAYMENT_CODE_P]: c.C_S_IPO_PAYMENT_STATUS_PENDING,
  [c.C_S_IPO_PAYMENT_CODE_S]: c.C_S_IPO_PAYMENT_STATUS_SUCCESS,
  [c.C_S_IPO_PAYMENT_CODE_F]: c.C_S_IPO_PAYMENT_STATUS_FAILED,
  [c.C_S_IPO_PAYMENT_CODE_R]: c.C_S_IPO_PAYMENT_STATUS_Rejected,
  [c.C_S_IPO_PAYMENT_CODE_REL]: c.C_S_IPO_PAYMENT_STATUS_RELEASE,
}

export const GetIPOPaymentStatus = (code: string) =>
  safely('clsCommonMethod', 'GetIPOPaymentStatus', '', () => paymentStatus[(code || '').trim()] ?? 'NA')
