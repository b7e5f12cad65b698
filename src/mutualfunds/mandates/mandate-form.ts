import { accountKey, linkedAccounts } from '@/account/linked-accounts'
import { send } from '@/account/send'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { Model, type Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { indianToday } from '@/platform/indian-time'
import { TransactionService, type BankAccount, type Outcome } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { displayMandateText } from './mandate-report'

const noticeTime = 5000
const notify = (text: string) => toastservice.showWithUndoButton(text, undefined, undefined, noticeTime)

const mostAmounts: Record<string, number> = {
  E: c.C_V_E_MANDATE_MAX_AMOUNT,
  I: c.C_V_I_X_MANDATE_MAX_AMOUNT,
  X: c.C_V_I_X_MANDATE_MAX_AMOUNT,
}

const yearsOn = (years: number, days = 0) => {
  const today = indianToday()
  return new Date(today.getFullYear() + years, today.getMonth(), today.getDate() + days)
}
/** "04-12-2056" */
const endDateText = (day: Date) =>
  [day.getDate(), day.getMonth() + 1, day.getFullYear()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')
/** "05 Dec 2056" */
const dayText = (day: Date) =>
  `${String(day.getDate()).padStart(2, '0')} ${CommonMethods.getAlphaMonth(day.getMonth())} ${day.getFullYear()}`

/** The form with which a client lets the broker debit a bank account. */
export class MandateForm extends Model {
  readonly mandateTypeArray = settings.mandateTypes
  MandateType = this.mandateTypeArray[0]?.mandateValue ?? 'E'
  Amount = ''
  IFSCcode = ''
  MICRcode = ''
  untilCancel = true
  /** The last day of a mandate that doesn't run until it is cancelled. */
  mandateDate = yearsOn(settings.mandateYears, -1)
  accounts: Loaded<BankAccount[]> = loading()
  showBankListPopup = false
  showCalender = false
  /** The user has tried to confirm, so what is missing is said. */
  private isChecked = false
  private accountKey = ''
  /** The codes that were entered for other accounts, should the client return to one of them. */
  private readonly codes = new Map<string, Pick<MandateForm, 'IFSCcode' | 'MICRcode'>>()

  /** What the confirmation shows, and the request that it sends. */
  confirmed?: { lines: [name: string, value: string][]; request: object } = undefined
  confirmMandateReg = false
  isSending = false

  constructor(
    private readonly host: Pick<Screen, 'lifespan'>,
    private readonly onOutcome: (outcome: Outcome) => void,
  ) {
    super()
  }

  async start() {
    if (!this.mandateTypeArray.length)
      notify(
        'Error occured while fetching mandate type data,Kindly reload application or contact Administrator',
      )
    if (this.accounts.state !== 'ready') await this.fillBankAccList()
  }

  async fillBankAccList() {
    this.accounts = loading()
    this.accounts = await linkedAccounts().then(
      ready,
      failed<BankAccount[]>('Your bank accounts could not be loaded.'),
    )
    const all = this.accounts.data ?? []
    const account = all.find(({ bDefault }) => bDefault) ?? all[0]
    if (account) this.setBank(accountKey(account))
  }

  get account() {
    return this.accounts.data?.find((account) => accountKey(account) === this.accountKey)
  }

  get accountOptions() {
    return (this.accounts.data ?? []).map((account) => ({
      value: accountKey(account),
      text: `${account.sBankName} XX ${account.sAccountNo.slice(-4)}`,
    }))
  }

  get chosenAccount() {
    return this.accountKey
  }

  /** Each account has codes of its own, which name its branch. */
  setBank(key: string) {
    if (key === this.accountKey) return
    const { IFSCcode, MICRcode } = this
    this.codes.set(this.accountKey, { IFSCcode, MICRcode })
    this.accountKey = key
    Object.assign(this, this.codes.get(key) ?? { IFSCcode: this.account?.sIFSC ?? '', MICRcode: '' })
  }

  get displayMandateType() {
    const chosen = this.mandateTypeArray.find(({ mandateValue }) => mandateValue === this.MandateType)
    return chosen?.mandateType ?? displayMandateText(this.MandateType)
  }

  /** Until it is cancelled, a mandate runs as long as it can. */
  private get lastDay() {
    return this.untilCancel ? yearsOn(settings.mandateYears, -1) : this.mandateDate
  }

  get formDisplayDate() {
    return dayText(this.lastDay)
  }

  setEndDate(day: Date) {
    this.mandateDate = day
  }

  private get amountObjection() {
    const amount = Number(this.Amount)
    if (!(amount > 0)) return 'Mandate Amount should be Greater Than 0.00'
    const most = mostAmounts[this.MandateType]
    if (!most || amount <= most) return ''
    return `Max Amount for Mandate Type ${this.MandateType} should be less than or Equal to${most}`
  }

  /** An amount that is too high is said at once, a missing one only after an attempt. */
  get amountError() {
    return this.isChecked || Number(this.Amount) > 0 ? this.amountObjection : ''
  }

  get ifscError() {
    return this.isChecked && !this.IFSCcode.trim() ? 'Enter valid IFSC code' : ''
  }

  /** A mandate may go without the code, and the bank checks it. */
  get micrError() {
    return this.MICRcode && this.MICRcode.length < 9 ? 'MICR Code should be of 9 characters' : ''
  }

  onConfirmMandate() {
    this.isChecked = true
    const { account } = this
    if (this.amountObjection || this.ifscError || !account) return
    const IFSCcode = this.IFSCcode.trim().toUpperCase()
    const endDate = endDateText(this.lastDay)
    const request = {
      ExchangeCode: 3,
      MandateType: this.MandateType,
      BankId: account.sBankId,
      BankAccountNo: account.sAccountNo,
      BankAccountType: account.sAccountType,
      Amount: this.Amount,
      IFSCcode,
      MICRcode: this.MICRcode,
      UntilCancel: this.untilCancel ? c.C_S_YES : c.C_S_NO,
      EndDate: this.untilCancel ? '' : endDate,
      sRef: account.sRef,
    }
    this.confirmed = {
      request,
      lines: [
        ['Mandate Type', this.displayMandateType],
        ['Amount', this.Amount],
        ['Mandate End Date', endDate],
        ['Until Cancel', this.untilCancel ? 'Yes' : 'No'],
        ['Bank Name', account.sBankName],
        ['Account No.', account.sAccountNo],
        ['IFSC Code', IFSCcode],
        ['MICR Code', this.MICRcode],
      ],
    }
    this.confirmMandateReg = true
  }

  /** After a refusal the confirmation stays open. */
  async submitMandate() {
    const { confirmed } = this
    if (!confirmed || !this.confirmMandateReg || this.isSending) return
    passes(undefined)
    this.isSending = true
    const outcome = await send(
      { from: this.host, restsOn: { nothing: 'A mandate moves nothing by itself.' } },
      () => TransactionService.registerMandate(confirmed.request),
    )
    this.isSending = false
    if (outcome.state !== 'refused') {
      this.Amount = ''
      this.isChecked = false
      this.onOutcome(outcome)
      this.confirmMandateReg = false
    } else if (!outcome.cause || !outcome.reason)
      passes(
        outcome.reason ||
          'Due to some technical error, your mandate is not registered; kindly register your mandate again or contact with broker.',
        notify,
      )
  }
}
