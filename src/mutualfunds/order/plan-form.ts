import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { toWhole } from '@/market/figures/numbers'
import { TransactionService, type MFSIPSchemeRow } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { MfOrderentryComponent } from './mf-orderentry.component'

/** Daily and weekly plans are not offered. */
const notOffered = ['', c.C_V_MF_FREQUENCY_DAILY, c.C_V_MF_FREQUENCY_WEEKLY]

const tooFew = (least: number) => `Number of Installment’s should be Greater than or equal to ${least}`
const tooMany = (most: number) => `Number of Installment’s should be less than or equal to ${most}`

/** The day that "2025-07-05" names, in every time zone. */
function dayOf(date: string) {
  const [year = 0, month = 1, day = 1] = date.slice(0, 10).split('-').map(Number)
  return new Date(year, month - 1, day)
}

export const noTerms = 'scheme SIP details not available'

/** The schedule of a SIP, an SWP or an STP. Each frequency brings its own start dates and limits. */
export class PlanForm extends Model {
  /** One row for each frequency. */
  sipSchemeInfoData: Loaded<MFSIPSchemeRow[]> = loading()
  private isAskedFor = false
  selectedFreq = ''
  selectedStartDate = ''
  NOOfInstallment = ''
  /** The first instalment is made today. */
  sel1storder = false

  constructor(private readonly entry: MfOrderentryComponent) {
    super()
  }

  /** Begins with the first frequency, and loads the terms when the first plan is chosen. */
  start() {
    // Also without terms: a reply that is still to come must not bring the choices of another order type back.
    this.bindSIPSchemeInfo()
    if (!this.isAskedFor) void this.getSIPSchemeInfo()
  }

  /** What the client has chosen before stays while it is on offer, also over a failure. */
  async getSIPSchemeInfo() {
    this.isAskedFor = true
    this.sipSchemeInfoData = loading()
    const reply = await TransactionService.getSIPSchemeInfo(this.entry.schemeData.scheme_code).catch(
      () => undefined,
    )
    this.sipSchemeInfoData = reply
      ? ready((reply.status === 'success' && reply.data) || [])
      : failed<MFSIPSchemeRow[]>('The terms of this plan could not be loaded.')()
    if (!reply) return
    const { selectedFreq, selectedStartDate, NOOfInstallment, sel1storder } = this
    this.bindSIPSchemeInfo()
    if (!this.freqArr.some(({ value }) => value === selectedFreq)) return
    this.bindData(selectedFreq)
    Object.assign(this, { NOOfInstallment, sel1storder })
    if (this.startDateArr.some(({ value }) => value === selectedStartDate))
      this.selectedStartDate = selectedStartDate
  }

  /** On a new day, when the first start dates may have passed. */
  async renew() {
    if (this.isAskedFor) await this.getSIPSchemeInfo()
  }

  private bindSIPSchemeInfo() {
    const before = this.entry.schemeData.orderFields?.frequency
    const [first] = this.rows
    this.bindData((this.rows.find(({ sip_freq }) => sip_freq === before) ?? first)?.sip_freq ?? '')
    this.sel1storder = false
  }

  /** The last row of a frequency counts. */
  private get rows() {
    const rows = this.sipSchemeInfoData.data ?? []
    const usable = rows.filter(({ sip_freq }) => sip_freq && !notOffered.includes(sip_freq))
    return [...new Map(usable.map((row) => [row.sip_freq, row])).values()]
  }

  get terms(): MFSIPSchemeRow | undefined {
    return this.rows.find(({ sip_freq }) => sip_freq === this.selectedFreq)
  }

  /** Why there can be no plan, or "". */
  get obstacle() {
    const { state, data } = this.sipSchemeInfoData
    if (state !== 'ready') return ''
    if (!data.length) return `${this.entry.selOrderType} order type not allowed in selected scheme`
    return this.rows.length ? '' : noTerms
  }

  get freqArr() {
    return this.rows.map(({ sip_freq: value }) => ({
      value,
      text: CommonMethods.getFrequencyName(value) || value,
    }))
  }

  get frequencyName() {
    return this.freqArr.find(({ value }) => value === this.selectedFreq)?.text ?? ''
  }

  /** Takes a frequency, with its first start date and its least number of instalments. */
  bindData(frequency: string) {
    this.selectedFreq = frequency
    this.selectedStartDate = this.startDateArr[0]?.value ?? ''
    this.NOOfInstallment = String(this.terms?.sip_min_dues ?? '')
  }

  get startDateArr() {
    const days = (this.terms?.sip_start_date ?? '').split('|').map((day) => day.trim())
    return days.filter(Boolean).map((value) => ({ value, text: CommonMethods.mfDateFormat(value) || value }))
  }

  get displayStartDate() {
    return this.startDateArr.find(({ value }) => value === this.selectedStartDate)?.text ?? ''
  }

  onSIPStartDateChange(date: string) {
    this.selectedStartDate = date
  }

  /** The month that the calendar shows. */
  get firstDay() {
    return dayOf(this.startDateArr[0]?.value ?? '')
  }

  get startDay() {
    return dayOf(this.selectedStartDate)
  }

  /** The start date that falls on a day of the calendar. */
  startDateOn(day: Date) {
    return this.startDateArr.find(({ value }) => dayOf(value).getTime() === day.getTime())?.value
  }

  minusInstallment() {
    this.step(-1)
  }

  addInstallment() {
    this.step(1)
  }

  private step(by: number) {
    if (!this.terms) return toastservice.showWithUndoButton(noTerms, undefined, undefined, 3000)
    const count = toWhole(this.NOOfInstallment)
    this.NOOfInstallment = String(Number.isNaN(count) ? this.least : count + by)
    this.PriceOnLostFocus()
  }

  /** Corrects a count that is out of range, and says so. */
  PriceOnLostFocus() {
    const objection = this.countObjection
    if (!objection || !this.terms) return
    const { least, most } = this
    this.NOOfInstallment = String(objection === tooMany(most) ? most : least)
    toastservice.showAtBottom(objection)
  }

  private get least() {
    return Math.max(1, this.terms?.sip_min_dues ?? 1)
  }

  /** 0: there is no limit, or only the gateway knows it. */
  private get most() {
    return this.terms?.sip_max_dues ?? 0
  }

  private get countObjection() {
    if (!this.terms) return noTerms
    const { least, most } = this
    const count = Number(this.NOOfInstallment)
    if (!Number.isInteger(count) || count < least) return tooFew(least)
    return most > 0 && count > most ? tooMany(most) : ''
  }

  /** What is wrong with the schedule, or "". */
  get objection() {
    if (!this.selectedFreq) return 'Kindly select a frequency.'
    if (!this.selectedStartDate) return 'Kindly select a start date.'
    return this.countObjection
  }

  get draft() {
    return {
      frequency: this.selectedFreq,
      startDate: this.selectedStartDate,
      instalments: Number(this.NOOfInstallment),
      firstToday: this.sel1storder,
    }
  }
}
