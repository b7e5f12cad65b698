import { safely } from '@/core/screen/guard'
import { formatNumber } from '@/market/figures/rupees'

type Amount = number | string | null | undefined

const units = [
  { from: 1, suffix: '', interest: '' },
  { from: 1e3, suffix: 'K', interest: 'K' },
  { from: 1e5, suffix: 'Lac', interest: 'L' },
  { from: 1e7, suffix: 'Cr.', interest: 'Cr.' },
]
const unitOf = (size: number) => units.findLast((unit) => unit.from <= size) ?? units[0]!

/** A quotient such as 1.005 lies a hair below itself in binary; twelve digits bring it back before it is cut. */
const exact = (value: number) => Number(value.toPrecision(12))

/** 1234567 → "12.35 Lac". */
export const kFormatter = (value: Amount) => safely('CommonMethods', 'kFormatter', '0.00', () => short(value))

function short(value: Amount) {
  const amount = Number(value)
  if (Number.isNaN(amount)) throw new TypeError(`not a number: ${String(value)}`)
  const unit = unitOf(Math.abs(amount))
  return `${Math.round(exact((amount / unit.from) * 100)) / 100} ${unit.suffix}`.trim()
}

/** Open interest, rounded down: 1234567 → "12.34 L". */
export const kFormatterOI = (value: Amount) =>
  safely('CommonMethods', 'kFormatterOI', '0.00', () => {
    const amount = Number(value)
    if (!amount) return '0.00'
    const unit = unitOf(amount)
    return `${Math.floor(exact((amount / unit.from) * 100)) / 100} ${unit.interest}`.trim()
  })

/** Shortens only what has more than seven digits before the point. */
export const kFormatterGreater12Digits = (value: number | string) =>
  safely<number | string>('CommonMethods', 'kFormatterGreater12Digits', '0.00', () =>
    String(value).split('.')[0]!.length <= 7 ? value : short(value),
  )

/** In lakhs, without a suffix: 1234567 → "12.346". */
export const lakhFormatter = (value: Amount) =>
  safely('CommonMethods', 'lakhFormatter', '0.00', () => {
    const amount = Number(value)
    return amount ? String(Math.round(exact(amount / 100)) / 1000) : '0.00'
  })

/** Groups the number of a text such as "1234567 Shares" and keeps its unit. */
export const commaFormatter = (value: Amount, withoutDecimals?: string) =>
  safely('CommonMethods', 'commaFormatter', '0.00', () => {
    if (value == null) throw new TypeError('no value')
    const [amount = '', unit = ''] = String(value).split(' ')
    const grouped =
      withoutDecimals === 'Y'
        ? getNumberWithCurrencyFormatWithoutDecimal(amount)
        : getNumberWithCurrencyFormat(amount)
    return `${grouped} ${unit}`.trim()
  })

/** An amount with Indian grouping and two decimals, up to four where a price has them: 1234567.5 → "12,34,567.50". */
export const getNumberWithCurrencyFormat = (value: Amount) =>
  grouped(value, (carried) => {
    // A number with more decimals than any price has comes from a calculation: a sum of money.
    const isSum = typeof value === 'number' && carried > 4
    return isSum ? 2 : Math.min(4, Math.max(2, carried))
  })
export const getNumberWithCurrencyFormatWithoutDecimal = (value: Amount) => grouped(value, () => 0)
/** Keeps every decimal that the value carries. */
export const getNumberWithCurrencyFormatWithMaxFractionDig = (value: Amount) =>
  grouped(value, (carried) => Math.min(carried, 20))

/** "" for what is no number. A plus sign stays; what rounds to nothing loses its minus. */
function grouped(value: Amount, decimalsFor: (carried: number) => number) {
  // Eight decimals take the binary dust off 0.1 + 0.2.
  const plain = typeof value === 'number' ? Number(value.toFixed(8)) : (value ?? '')
  const text = String(plain).replaceAll(',', '').trim()
  if (text === '' || !Number.isFinite(Number(text))) return ''
  const shown = formatNumber(text, decimalsFor(/\.(\d*)/.exec(text)?.[1]?.length ?? 0))
  return text.startsWith('+') ? `+${shown}` : shown.replace(/^-(?=[0.]+$)/, '')
}
