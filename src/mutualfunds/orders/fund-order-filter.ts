import { clsConstants as c, type SideText } from '@/core/constants'
import { Model } from '@/core/screen'
import { CamelCasePipe } from '@/core/widgets'
import { indianToday } from '@/platform/indian-time'
import { rangeText, type AppliedChip, type DayRange } from '@/ui/components'
import { currentMonth, monthsAgo } from '@/ui/components/calendar/periods'
import { distinct } from '@/ui/components/filters/distinct'
import type { FundOrder } from './fund-order-rows'

const noChoices = () => ({
  sortalpha: undefined as 'asc' | 'desc' | undefined,
  orderType: undefined as SideText | undefined,
  dateFilter: undefined as 'ONEMONTH' | 'CURRMONTH' | 'CUSTOMDATE' | undefined,
  /** With "CUSTOMDATE". */
  range: undefined as DayRange | undefined,
  amc_code: [] as string[],
  scheme_type: [] as string[],
})
export type FundOrderChoices = ReturnType<typeof noChoices>

export const dateTexts = { ONEMONTH: 'Last Month', CURRMONTH: 'Current Month', CUSTOMDATE: 'Custom Date' }
export const sideTexts: SideText[] = [c.C_S_ORDER_BUY_TEXT, c.C_S_ORDER_SELL_TEXT]

/** "5-3-2025" */
const dayText = (day: Date) => [day.getDate(), day.getMonth() + 1, day.getFullYear()].join('-')

function daysOf({ dateFilter, range }: Pick<FundOrderChoices, 'dateFilter' | 'range'>): DayRange {
  const today = indianToday()
  if (dateFilter === 'CUSTOMDATE' && range) return range
  if (dateFilter === 'CURRMONTH') return currentMonth(today)
  return { from: monthsAgo(today, dateFilter === 'ONEMONTH' ? 1 : 3), to: today }
}

/** The days of the orders that are asked for. Without a choice these are the last three months. */
export function dateWindow(choices: Pick<FundOrderChoices, 'dateFilter' | 'range'>) {
  const { from, to } = daysOf(choices)
  return { fromDate: dayText(from), toDate: dayText(to) }
}

/** The orders with one of the values, in groups. Values that no order has don't count. */
function grouped(orders: readonly FundOrder[], field: 'amc_code' | 'scheme_type', values: string[]) {
  const found = values.flatMap((value) => orders.filter((order) => order[field] === value))
  return found.length ? found : orders
}

export function narrowFundOrders(orders: readonly FundOrder[], choices: FundOrderChoices) {
  const { sortalpha, orderType } = choices
  const ofSide = orderType ? orders.filter((order) => order.orderType === orderType) : orders
  const narrowed = grouped(grouped(ofSide, 'amc_code', choices.amc_code), 'scheme_type', choices.scheme_type)
  if (!sortalpha) return narrowed
  const sign = sortalpha === 'asc' ? 1 : -1
  return [...narrowed].sort((a, b) => sign * a.scheme_name.localeCompare(b.scheme_name))
}

/** The "Sort & Filter" sheet of the fund orders, and the choices in force. */
export class FundOrderFilter extends Model {
  showFilterPopup = false
  showCustomDate = false
  /** What the sheet shows. It takes effect with "Apply". */
  choices = noChoices()
  applied = noChoices()
  /** Orders of past days are on show. */
  isHistory = false

  /** There are no current orders that a choice could narrow. */
  private hasNone = false

  constructor(
    private readonly list: { loaded(): readonly FundOrder[]; isEmpty(): boolean; reload(): unknown },
  ) {
    super()
  }

  get AMCFilterNames() {
    return distinct([...this.list.loaded().map((order) => order.amc_code), ...this.choices.amc_code])
  }

  get schemeFilterNames() {
    return distinct([...this.list.loaded().map((order) => order.scheme_type), ...this.choices.scheme_type])
  }

  get chips(): AppliedChip[] {
    const { sortalpha, orderType, dateFilter, range, amc_code, scheme_type } = this.applied
    const one = (text: string | false | undefined, rest: () => Partial<FundOrderChoices>) =>
      text ? [{ text, clear: () => this.apply({ ...this.applied, ...rest() }) }] : []
    const date = dateFilter === 'CUSTOMDATE' && range ? rangeText(range) : dateFilter && dateTexts[dateFilter]
    return [
      ...one(sortalpha && `Alphabetically : ${sortalpha === 'asc' ? 'A-Z' : 'Z-A'}`, () => ({
        sortalpha: undefined,
      })),
      ...one(orderType && `Order Type : ${CamelCasePipe(orderType)}`, () => ({ orderType: undefined })),
      ...one(date && `Date : ${date}`, () => ({ dateFilter: undefined, range: undefined })),
      ...amc_code.flatMap((code) =>
        one(`AMC : ${code}`, () => ({ amc_code: amc_code.filter((other) => other !== code) })),
      ),
      ...scheme_type.flatMap((type) =>
        one(`Scheme Type : ${type}`, () => ({ scheme_type: scheme_type.filter((other) => other !== type) })),
      ),
    ]
  }

  get isFilterApply() {
    return this.chips.length > 0
  }

  setOrdersFilter<D extends 'sortalpha' | 'orderType'>(dimension: D, value: FundOrderChoices[D]) {
    this.choices[dimension] = value
  }

  setDateFilter(date: FundOrderChoices['dateFilter']) {
    if (date === 'CUSTOMDATE') this.showCustomDate = true
    else Object.assign(this.choices, { dateFilter: date, range: undefined })
  }

  setCustomDate(range: DayRange | undefined) {
    this.choices.range = range
    if (range) this.choices.dateFilter = 'CUSTOMDATE'
    else if (this.choices.dateFilter === 'CUSTOMDATE') this.choices.dateFilter = undefined
  }

  setMFFilterType(kind: 'amc_code' | 'scheme_type', value: string) {
    const chosen = this.choices[kind]
    this.choices[kind] = chosen.includes(value)
      ? chosen.filter((other) => other !== value)
      : [...chosen, value]
  }

  /** Without a choice the sheet stays open, above the whole list. */
  applyMFSortFilter() {
    this.apply(this.choices)
    this.showFilterPopup = !this.isFilterApply
  }

  clearMFFilter() {
    this.apply(noChoices())
  }

  /** For another list, which is loaded anyway. */
  forget() {
    this.choices = noChoices()
    this.applied = noChoices()
    this.isHistory = false
  }

  /** A date asks for the orders of past days. So does a choice while there are no current ones. */
  private apply(choices: FundOrderChoices) {
    const source = () => JSON.stringify([this.isHistory, this.applied.dateFilter, this.applied.range])
    const before = source()
    if (!this.isHistory) this.hasNone = this.list.isEmpty()
    this.applied = { ...choices }
    this.choices = { ...choices }
    this.isHistory = !!choices.dateFilter || (this.isFilterApply && this.hasNone)
    if (source() !== before) this.list.reload()
  }
}
