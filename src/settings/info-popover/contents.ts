export interface InfoContent {
  /** With a heading the popover is a coach mark with "GOT IT"; without one it is a help text with a close button. */
  heading?: string
  /** Without a text of its own the popover shows the caller's. */
  text?: string
  /** Appended to the caller's text. */
  suffix?: string
  /** A step of a guided tour, which "Skip" ends. */
  skippable?: boolean
  closesOnAnyTap?: boolean
}

/** The popover's contents by type. Types that look alike differ only in the result that a tour waits for. */
export const contents = {
  1: { heading: 'Tap Here', text: 'To view scrip details' },
  2: { heading: 'Tap Here', text: 'List of scrips with events' },
  3: {
    text: 'You can place your order within this price range. It is rectified by the exchanges or the nature of trade you are placing.',
  },
  4: {
    text: 'Click on any price from the Market Depth to set it as your Limit Price .',
    closesOnAnyTap: true,
  },
  5: { text: 'Your order will be executed at available SL limit price when the Trigger price is reached.' },
  6: { text: 'Buy/Sell a specific quantity of a security at a price you mention.' },
  7: {
    text: 'Your Stop Loss (SL)/Cover order will be initiated after the primary Buy/Sell order has been executed. If you only set Trigger Price, then on reaching that Price the SL order will be executed at the then available Market price If you set a Limit Price along with Trigger Price, then on reaching the Trigger Price then the SL order will be executed at the Limit Price.',
  },
  8: {
    text: "Use this functionality to link & move your Stop Loss order with the Scrip's LTP, when the trade moves in your favour. For e.g. you can chose to move the Trail SL by Rs. 0.5 when the LTP Jumps by Re. 1.",
  },
  9: {
    text: 'By entering a target price here the cover order turns into Bracket order. Your profit order will be executed as soon as the entered price is reached.',
  },
  10: {
    text: 'Spread order helps you take position in two calender contract simultaneously and also requires lesser margin than two individual orders in these contracts.',
  },
  11: { suffix: '.' },
  12: { heading: 'Tap Here', text: 'To view Scrip details' },
  13: { heading: 'Click Here', text: 'To set alerts' },
  14: { heading: 'Tap Here', text: 'To view charts' },
  15: { heading: 'Scroll Up', text: 'To view Scrip details' },
  16: { heading: 'Tap Here' },
  17: { heading: 'Tap Here' },
  18: { heading: 'Tap Here' },
  19: { heading: 'Tap Here' },
  20: { heading: 'Pull Down' },
  21: {},
  22: {
    text: 'You can place your orders in any exchange of your choice by selecting the respective option.',
  },
  23: {
    text: 'Settlement cycle will be excluding Settlement holidays. For AMO orders the settlement date will be one day ahead.',
  },
  24: { text: 'Settlement cycle will be excluding Settlement holidays.' },
  25: {
    text: 'Disclosed quantity allows you to disclose only a part of the actual quantity you want to buy/sell.',
  },
  26: { text: 'Order value is approximate for Market order' },
  27: { text: 'For CARRYFORWARD position average price will be based on previous close price.' },
  28: { text: 'Order value is approximate for Stoploss order' },
  29: { heading: 'Tap Here', skippable: true },
  30: { heading: 'Tap Here', skippable: true },
  31: { heading: 'Tap Here', skippable: true },
  32: { text: 'Your order will be executed at available SL Market price when the Trigger price is reached.' },
} satisfies Record<number, InfoContent>

export type InfoType = keyof typeof contents
