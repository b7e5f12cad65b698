import { clsConstants as c, type SideText } from '@/core/constants'

export const otherSide = (side: SideText): SideText =>
  side === c.C_S_ORDER_BUY_TEXT ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT

export const sideWord = (side: SideText) => (side === c.C_S_ORDER_BUY_TEXT ? 'Buy' : 'Sell')

/** A side as the `side` or `look` of a component. */
export const sideLook = (side: SideText) => (side === c.C_S_ORDER_BUY_TEXT ? 'buy' : 'sell')

const classes = new Map<string | undefined, string>([
  [c.C_S_ORDER_BUY_TEXT, 'is-buy'],
  [c.C_S_ORDER_SELL_TEXT, 'is-sell'],
])
/** The class that gives an element the colour of a side; "" for an unknown one. */
export const sideClass = (side: string | undefined) => classes.get(side) ?? ''
