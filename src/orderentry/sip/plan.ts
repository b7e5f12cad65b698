import type { SideText } from '@/core/constants'
import type { clsScripDetail, SipReorder } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { scripInfoOf } from '@/exchange/orders/request'
import { clsTradingMethod } from '@/market'
import { indianToday } from '@/platform/indian-time'
import type { EQSIPRequest, SipFrequency } from '@/services'
import { dayOfMonth } from '../public/day-of-month'

export const takesDate = (frequency: string) => frequency === 'MONTHLY' || frequency === 'FORTHNIGHTLY'
export const takesDay = (frequency: string) => frequency === 'WEEKLY'
const hasLimits = (frequency: string) => frequency === 'DAILY' || takesDay(frequency) || takesDate(frequency)

const numberOf = (text: string | number | undefined) => Number(text) || 0
const wholeOf = (text: string) => Math.trunc(numberOf(text))

/** A stored amount as its field shows it: "" for none, "5000", "1234.50". */
export function storedAmount(amount: string | number) {
  const value = numberOf(amount)
  if (!value) return ''
  return String(value).replace(/\.\d$/, '$&0')
}

/** "05-01-2025" */
const wireDate = (date: Date) =>
  [...[date.getDate(), date.getMonth() + 1].map(clsTradingMethod.getFormattedDays), date.getFullYear()].join(
    '-',
  )

/** The size and schedule of an equity SIP, as the form of a new or a changed one holds them. */
export class SipPlan extends Model {
  /** At most one of quantity and value is set. */
  selQuantityEQ = ''
  selAmountEQ = ''
  selCapPriceEQ = ''
  selNoOfInstallments = ''
  selFrequency: { value: string; min?: number; max?: number } = { value: '' }
  eqsipDates: string[] = []
  eqsipDays: string[] = []
  selSIPDate = ''
  selSIPDay = ''
  SIPDate = indianToday()
  /** The stored schedule of a plan that is being changed: "Every Monday", "On 5", or the day alone. */
  private storedSchedule = ''

  /** `sipid` is "" for a new plan. */
  constructor(readonly sipid = '') {
    super()
  }

  get arrFrequencyUI() {
    return Object.keys(g.User.eqsipSettingDetails?.frequency_details ?? {})
  }

  get eqsipMinAmount() {
    return numberOf(g.User.eqsipSettingDetails?.eqsip_min_amount)
  }

  /** Takes the size and schedule of an existing plan. */
  fill(stored: SipReorder) {
    const isByQuantity = stored.investment_type === 'QUANTITY'
    const size = storedAmount(stored.invested_qty_or_val)
    this.selQuantityEQ = isByQuantity ? size : ''
    this.selAmountEQ = isByQuantity ? '' : size
    this.selCapPriceEQ = storedAmount(stored.cap_price)
    this.selNoOfInstallments = storedAmount(stored.no_of_installments)
    this.fillSchedule(stored)
  }

  fillSchedule({ frequency_type, frequency_details }: SipReorder) {
    const schedule = typeof frequency_details === 'string' ? frequency_details : ''
    if (this.sipid) this.storedSchedule = schedule
    this.onFrequencyChange(frequency_type, schedule)
  }

  /** A changed plan that comes back to its frequency has the chosen date again, not the stored one. */
  setFrequency(value: string) {
    if (this.sipid) this.storedSchedule = this.selSIPDate || this.selSIPDay || this.storedSchedule
    this.onFrequencyChange(value)
  }

  /** The date or day that `schedule` names is preselected if the frequency offers it. */
  onFrequencyChange(value: string, schedule = this.storedSchedule) {
    const rule = g.User.eqsipSettingDetails?.frequency_details?.[value]
    if (!rule) return
    this.selFrequency = { value, min: rule.installment_min, max: rule.installment_max }
    this.eqsipDates = takesDate(value) ? rule.specific_dates : []
    this.eqsipDays = takesDay(value) ? rule.specific_week_days : []
    const [first = '', word = first] = schedule.trim().toUpperCase().split(/\s+/)
    const date = value === 'MONTHLY' ? dayOfMonth(schedule) : parseInt(word)
    this.selSIPDate = this.eqsipDates.find((one) => Number(one) === date) ?? ''
    this.selSIPDay = this.eqsipDays.find((day) => day.toUpperCase() === word) ?? ''
  }

  eqQtyChange(text: string) {
    this.selQuantityEQ = text.replace(/^0+/, '')
    this.selAmountEQ = ''
  }

  eqAmountChange(text: string) {
    this.selAmountEQ = text
    this.selQuantityEQ = ''
  }

  /** A changed plan switches between quantity and value with the focus, a new one with the first key. */
  selQuantityEQFocus() {
    if (this.sipid) this.selAmountEQ = ''
  }

  selAmountEQFocus() {
    if (this.sipid) this.selQuantityEQ = ''
  }

  addNoOfInstallments(direction: 'minus' | 'plus') {
    const count = wholeOf(this.selNoOfInstallments) + (direction === 'plus' ? 1 : -1)
    this.selNoOfInstallments = String(Math.max(1, count))
  }

  /** Not for a new plan, whose field starts empty: a typed 12 would become 112. */
  selNoOfInstallmentsFocus() {
    if (this.sipid && !wholeOf(this.selNoOfInstallments)) this.selNoOfInstallments = '1'
  }

  /** A plan starts between today and the end of the month after next. */
  startWindow() {
    const min = indianToday()
    return { min, max: new Date(min.getFullYear(), min.getMonth() + 3, 0) }
  }

  dateChangedEQ(day: Date) {
    this.SIPDate = day > indianToday() ? day : indianToday()
  }

  /** The first reason why the plan cannot be sent; "" when it can. */
  objection() {
    const { value: frequency, min, max } = this.selFrequency
    const amount = wholeOf(this.selAmountEQ)
    const count = wholeOf(this.selNoOfInstallments)
    if (!amount && !wholeOf(this.selQuantityEQ)) return 'Quantity Or Amount must be provided'
    if (!frequency) return this.sipid ? 'Frquency must be selected' : 'Frequency must be selected'
    if (takesDate(frequency) && !this.selSIPDate) return 'Date must be selected'
    if (takesDay(frequency) && !this.selSIPDay) return 'Day must be selected'
    if (hasLimits(frequency) && min !== undefined && max !== undefined && (count < min || count > max))
      return `No of Installments should be between ${min} and ${max}`
    if (hasLimits(frequency) && !count) return 'No of Installments must be provided'
    if (amount && amount < wholeOf(this.selCapPriceEQ)) return 'Cap price should not be greater than Value'
    if (amount && amount < this.eqsipMinAmount) return `Minimum Value should be ${this.eqsipMinAmount}`
    return ''
  }

  /** The gateway's body, but for the last price, which is added when it is sent. */
  requestFor(scrip: clsScripDetail, side: SideText): Omit<EQSIPRequest, 'ltp'> {
    const frequency = this.selFrequency.value as SipFrequency
    const quantity = wholeOf(this.selQuantityEQ)
    return {
      scrip_info: scripInfoOf(scrip),
      frequency_details: {
        frequency_type: frequency,
        frequency_days: this.selSIPDay,
        frequency_start_date: wireDate(this.SIPDate),
        frequency_specific_date: this.selSIPDate,
        frequency_monthly_option: frequency === 'MONTHLY' ? 'DATE' : '',
        no_of_installments: wholeOf(this.selNoOfInstallments),
      },
      company_name: '',
      cap_price: numberOf(this.selCapPriceEQ),
      invested_by: quantity ? 'QUANTITY' : 'VALUE',
      quantity_or_value: quantity || numberOf(this.selAmountEQ),
      transaction_type: side,
      status: 'PENDING',
      basket_name: '',
      sip_id: this.sipid,
    }
  }
}
