import { clsTradingMethod } from '@/market'

/** Stands for a figure that needs a price, until there is one. */
export const noFigure = '–'

export const amountText = (amount: number) => clsTradingMethod.formatNumber(amount, 2)

/** "+1,250.00" */
export const profitText = (profit?: number) =>
  profit === undefined ? noFigure : `${profit > 0 ? '+' : ''}${amountText(profit)}`

/** "₹ 1,250.00" */
export const rupeeText = (amount?: number) =>
  amount === undefined ? noFigure : `₹\u00a0${amountText(amount)}`

/** "(+1.25%)", or nothing without a figure. */
export const percentText = (percent?: number) =>
  percent === undefined ? '' : `(${percent > 0 ? '+' : ''}${percent.toFixed(2)}%)`

export const trendOf = (profit = 0) => (profit > 0 ? 'color-positive' : profit < 0 ? 'color-negative' : '')
