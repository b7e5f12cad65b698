import { safely } from '@/core/screen/guard'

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
export const getNumberWithCurrencyFormat = (value: Amount) => grouped(value, 2, 4)
export const getNumberWithCurrencyFormatWithoutDecimal = (value: Amount) => grouped(value, 0, 0)
/** Keeps every decimal that the value carries. */
export const getNumberWithCurrencyFormatWithMaxFractionDig = (value: Amount) => grouped(value, 0, 12)

function grouped(value: Amount, least: number, most: number) {
  const text = String(value ?? '')
    .replace(/,/g, '')
    .trim()
  const amount = exact(Number(text))
  if (text === '' || Number.isNaN(amount)) return ''
  const carried = String(amount).split('.')[1]?.length ?? 0
  // More decimals than any price has come from a calculation: a sum of money, not a price.
  const computed = typeof value === 'number' && carried > most
  const shown = formatWith(least, computed ? least : Math.min(most, Math.max(least, carried))).format(amount)
  return text.startsWith('+') ? `+${shown}` : shown
}

const formats = new Map<string, Intl.NumberFormat>()

function formatWith(least: number, most: number) {
  const key = `${least} ${most}`
  const known = formats.get(key)
  if (known) return known
  const format = new Intl.NumberFormat('en-IN', {
    minimumFractionDigits: least,
    maximumFractionDigits: most,
    signDisplay: 'negative',
  })
  formats.set(key, format)
  return format
}
