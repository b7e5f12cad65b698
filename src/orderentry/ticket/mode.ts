import { clsConstants as c } from '@/core/constants'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { productWith } from '@/exchange/orders/products'

/** What the ticket is used for. Only the handed record decides that, so nothing is left over from an earlier ticket. */
export function modeOf(record: clsOrderEntryFormDetl) {
  const { pageSource } = record
  const modifyFlag = pageSource === c.C_V_ORDERBOOK_PAGENO
  const isFromNetposition = pageSource === c.C_V_NETPOSITION_PAGENO
  const isHolding = pageSource === c.C_V_STOCKVIEW_PAGENO
  const isCover = record.productType?.toUpperCase() === productWith.cover
  const isStopLeg = modifyFlag && isCover && Number(record.legIndicator) === c.C_V_BRACKET_SL_LEG_INDICATOR
  return {
    modifyFlag,
    isFromNetposition,
    isHolding,
    reorderFlag: pageSource === c.C_V_REORDER_PAGENO,
    multilegReorder: Boolean(record.multilegreorderFlag),
    isOrderCart: pageSource === c.C_V_ORDERCART_PAGENO,
    isRecommendation: pageSource === c.C_V_RECOMMENDATION_PAGE,
    /** The order changes or closes something that exists, which fixes its scrip and side. */
    isModifyLike: modifyFlag || isFromNetposition || isHolding,
    /** The record is that of a cover order's stop-loss leg, with the leg's own side and prices. */
    isStopLeg,
    /** The main leg has traded, so that only the exits can still be modified. */
    isMainLegLocked:
      isStopLeg ||
      (modifyFlag && (!Number(record.orderQty) || (isCover && !Number(record.cover_modify_main_qty)))),
  }
}

export type TicketMode = Readonly<ReturnType<typeof modeOf>>
