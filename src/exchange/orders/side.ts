import { clsConstants as c, type SideText } from '@/core/constants'

export const otherSide = (side: SideText): SideText =>
  side === c.C_S_ORDER_BUY_TEXT ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT

export const sideWord = (side: string | undefined) => (side === c.C_S_ORDER_BUY_TEXT ? 'Buy' : 'Sell')

/** A side as the `side` or `look` of a component. */
export const sideLook = (side: string | undefined) => (side === c.C_S_ORDER_BUY_TEXT ? 'buy' : 'sell')

/** The class that gives an element the colour of a side. */
export const sideClass = (side: string | undefined) => (side ? `is-${sideLook(side)}` : '')
