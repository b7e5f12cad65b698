import { toDecimals, toNumber, type Numeric } from './numbers'

type Price = Numeric | null | undefined
type Trend = 'color-positive' | 'color-negative' | ''

/** What every quote row shows: the signed change, its percentage, their colour class, the percentage as a number. */
export type Change = [change: string, percent: string, trend: Trend, percentage: number]
export type ChangeWithText = [...change: Change, percentText: string]

const trends = { '+': 'color-positive', '-': 'color-negative', '': '' } as const
const signOf = (value: number) => (value > 0 ? '+' : value < 0 ? '-' : '')

function changeTexts(show: (percent: string) => string) {
  function change(now: Price, before: Price, decimals: number, withText: true, style?: string): ChangeWithText
  function change(now: Price, before: Price, decimals: number, withText?: boolean, style?: string): Change
  function change(now: Price, before: Price, decimals: number, withText?: boolean) {
    // The change as shown is what counts: one that rounds to nothing is none.
    const moved = now && before ? Number(toDecimals(toNumber(now) - toNumber(before), decimals)) : 0
    const base = toNumber(before)
    const percentText = toDecimals(moved && base ? (moved / base) * 100 : 0, 2)
    const sign = signOf(moved)
    const percent = sign ? `${sign}${percentText.replace('-', '')}%` : '0.00'
    const amount = sign + toDecimals(Math.abs(moved), decimals)
    const result: Change = [amount, show(percent), trends[sign], Number(percentText)]
    return withText ? [...result, percentText] : result
  }
  return change
}

/**
 * From a close of 100 to 105.5: ["+5.50", "(+5.50%)", "color-positive", 5.5], and behind it "5.50" when the text of
 * the percentage is wanted. A missing price counts as no change. The style that callers hand over changes nothing.
 */
export const getChangeInRs = changeTexts((percent) => `(${percent})`)

/** The same with a plain percentage: "+5.50%". */
export const getChangeInRswithoutBracket = changeTexts((percent) => percent)

/** The change of an open interest, given as its percentage: "-3.456" → ["-3.46%", "(-3.46%)", "color-negative"]. */
export function getOIInPercent(percentage: Price): [percent: string, inBrackets: string, trend: Trend] {
  const value = toNumber(percentage || 0)
  const sign = signOf(value)
  const percent = sign ? `${sign}${toDecimals(Math.abs(value), 2)}%` : '0.00'
  return [percent, `(${percent})`, trends[sign]]
}

/** "12.345" → "12.35 %" */
export const formatToPercentage = (text: string) => (text ? `${toDecimals(text, 2)} %` : '')
