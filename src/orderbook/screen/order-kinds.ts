import { Kind, type OrderKind } from '@/account/order-rows'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { OrdersPageParam } from '../orderbook.routes'

export const kindNames: Record<OrderKind, string> = {
  [Kind.normal]: 'Normal',
  [Kind.spread]: 'Spread',
  [Kind.multileg]: 'Multileg',
  [Kind.gtd]: 'Good Till Date',
  [Kind.sip]: 'Equity SIP',
  [Kind.mutualFund]: 'Mutual Fund Orders',
}

/** The kinds that this user may choose from. Mutual funds may be allowed only after the screen has opened. */
export function offeredKinds() {
  const kinds: OrderKind[] = [Kind.normal, Kind.spread, Kind.multileg]
  if (g.User.GTDConfigDetails.length) kinds.push(Kind.gtd)
  if (settings.offersEquitySip) kinds.push(Kind.sip)
  if (g.mfAllowed) kinds.push(Kind.mutualFund)
  return kinds
}

export function kindOfParam({ type, reqBody }: Exclude<OrdersPageParam, string>): OrderKind {
  if (type === 'mutualfund') return Kind.mutualFund
  if (type === 'SIP') return Kind.sip
  if (reqBody?.type === 'SPREAD') return Kind.spread
  return reqBody?.type === '2L' || reqBody?.type === '3L' ? Kind.multileg : Kind.normal
}
