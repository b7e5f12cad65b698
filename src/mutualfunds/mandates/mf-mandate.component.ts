import { keepFresh } from '@/account/changes'
import { toastservice } from '@/core/dialogs'
import { Widget } from '@/core/screen'
import type { Outcome } from '@/services'
import type { MandateMessage, MandateScreenFilter } from '../public/mandate'
import { MandateForm } from './mandate-form'
import { MandateReport } from './mandate-report'

export interface MfMandateProps {
  screenFilter: MandateScreenFilter
}
export interface MfMandateEvents {
  messageEvent: [message?: MandateMessage]
}

const unconfirmed =
  'The outcome of your registration is unknown. Check the mandate report before you repeat it.'

/** The client's mandates, and the registration of another one. */
export class MfMandateComponent extends Widget<MfMandateProps, MfMandateEvents> {
  view: 'report' | 'form' | 'submitted' | 'unknown'
  readonly report = new MandateReport()
  readonly form = new MandateForm(this, (outcome) => this.onOutcome(outcome))
  /** Of a registration that was not refused. */
  outcome?: Outcome = undefined
  private readonly beginsWithReport: boolean
  private readonly refresh = keepFresh(
    this,
    () => (this.view === 'report' ? ['mandates'] : []),
    () => this.report.viewMandateReport(),
  )

  constructor() {
    super()
    const { filter, page } = this.props.screenFilter
    this.beginsWithReport = filter === 'VR' || page === 'MFDB'
    this.view = this.beginsWithReport ? 'report' : 'form'
  }

  onCreate() {
    return this.beginsWithReport ? this.refresh() : this.form.start()
  }

  /** The confirmation has closed while another screen covered this one. */
  onWillEnter() {
    if (this.view === 'form') this.onConfirmationClosed()
  }

  /** The back key and the arrow of the header. */
  onBack() {
    if (this.form.isSending) return true
    if (this.view === 'submitted') this.closeMandateStatusPage()
    else if (this.view === 'form' && this.beginsWithReport) this.view = 'report'
    else return false
    return true
  }

  closeMandateSceen() {
    if (!this.onBack()) this.emit('messageEvent')
  }

  viewRegisterMandateScreen() {
    this.outcome = undefined
    this.view = 'form'
    return this.form.start()
  }

  showReport() {
    this.view = 'report'
    return this.refresh()
  }

  closeMandateStatusPage() {
    this.emit('messageEvent', { isMandateRegCompleted: true })
  }

  /** The result waits until the confirmation has closed: Ionic fails when a sheet is removed before. */
  onConfirmationClosed() {
    if (this.outcome) this.after(0, this.showOutcome)
  }

  private onOutcome(outcome: Outcome) {
    this.outcome = outcome
    if (this.lifespan.isAway)
      toastservice.showWithButton(outcome.state === 'accepted' ? 'Mandate Submitted.' : unconfirmed)
  }

  private showOutcome() {
    const isAccepted = this.outcome?.state === 'accepted'
    const { page } = this.props.screenFilter
    if (isAccepted && (page === 'FUNDMAIN' || page === 'MFDB')) this.closeMandateStatusPage()
    else this.view = isAccepted ? 'submitted' : 'unknown'
  }
}
