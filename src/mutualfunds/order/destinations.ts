import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { TransactionService, type MFSchemeRow } from '@/services'
import { takesMode } from '@/services/figures'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { MfOrderentryComponent } from './mf-orderentry.component'

/** The schemes of the same fund house that a switch or a transfer can go to. */
export class Destinations extends Model {
  destSchemeList: Loaded<MFSchemeRow[]> = loading()
  private isAskedFor = false
  private picked = ''
  showToSchemePopup = false
  searchText = ''

  constructor(private readonly entry: MfOrderentryComponent) {
    super()
  }

  start() {
    this.picked = ''
    if (!this.isAskedFor) void this.getSchemeDropDownData()
  }

  async getSchemeDropDownData() {
    this.isAskedFor = true
    this.destSchemeList = loading()
    const filter = { amcCode: this.entry.schemeData.amc_code, pageNo: '', pageSize: '' }
    const reply = await TransactionService.getSchemeMaster(filter).catch(() => undefined)
    this.destSchemeList =
      reply?.status === 'success'
        ? ready(reply.data ?? [])
        : failed<MFSchemeRow[]>('The schemes could not be loaded.')()
  }

  get offered() {
    const { selOrderType, schemeData, held } = this.entry
    const flag = selOrderType === 'stp' ? 'stp_flag' : 'switch_flag'
    return (this.destSchemeList.data ?? []).filter(
      (scheme) =>
        scheme.scheme_code &&
        scheme[flag] === c.C_S_YES &&
        scheme.scheme_code !== schemeData.scheme_code &&
        takesMode(scheme.redemption_transaction_mode, held.mode),
    )
  }

  get searchSchemeData() {
    const wanted = this.searchText.trim().toUpperCase()
    return this.offered.filter(({ scheme_name }) => scheme_name.toUpperCase().includes(wanted))
  }

  /** Undefined until one is chosen. */
  get selectedAMC() {
    return this.offered.find(({ scheme_code }) => scheme_code === this.picked)
  }

  searchMFScheme(text = '') {
    this.searchText = text
  }

  open() {
    this.searchText = ''
    this.showToSchemePopup = true
  }

  closeToSchemePopup() {
    this.showToSchemePopup = false
  }

  onToSchemeChange(code: string) {
    this.picked = code
    this.closeToSchemePopup()
  }
}
