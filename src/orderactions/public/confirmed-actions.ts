import { markRaw } from 'vue'
import { send, type Grounds } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { objections } from '@/core/dialogs/objection'
import { askToGoOn } from '@/core/dialogs/question'
import { Model, type Screen } from '@/core/screen'
import type { ApiResponse, Outcome } from '@/services'

const RESULT_MS = 5000

/** Something that changes an order, and that the user confirms first. */
export interface ConfirmedAction<Subject = unknown> {
  title: string
  text: string
  /** An information line below the text. */
  note?: string
  /** The order to show in the question. */
  subject?: Subject
  button: string
  /** Checked before the question and again before sending. It tells the user why not. */
  isAllowed?(): boolean
  /** A further question, answered with "Yes" or "No". */
  warning?: { title: string; text: string }
  send(): Promise<ApiResponse>
  restsOn: Grounds['restsOn']
  /** Shown when the request was accepted. */
  message: string
  orderId?: string
  isShowOrderStatusButton?: boolean
  /** Instead of "View Status". */
  statusButtonText?: string
  /** Precedes the reason of a refusal: "Unable to cancel order." */
  failure: string
}

interface Host extends Pick<Screen, 'lifespan'> {
  closeDetails(): void
  reload(): unknown
}

/** Asks, sends and shows the result. Asking never sends: only `confirm` does, for the action that was asked about. */
export class ConfirmedActions<Subject = unknown> extends Model {
  /** It and `result` outlast their dialogs, which would otherwise be empty while they slide out. */
  action?: ConfirmedAction<Subject> = undefined
  result?: { action: ConfirmedAction<Subject>; outcome: Outcome } = undefined
  isAsking = false
  isSending = false
  showConfirmDialog = false
  private endTimer?: () => void = undefined
  private readonly passes = objections()

  constructor(private readonly host: Host) {
    super()
  }

  ask(action: ConfirmedAction<Subject>) {
    if (this.isAsking || this.isSending || action.isAllowed?.() === false) return
    this.action = markRaw(action)
    this.isAsking = true
  }

  /** The question stays while the request runs, so that closing it is never taken for calling the request off. */
  canDismiss() {
    return !this.isSending
  }

  dismiss() {
    if (!this.isSending) this.isAsking = false
  }

  async confirm() {
    const { action } = this
    if (!action || !this.isAsking || this.isSending || action.isAllowed?.() === false) return
    if (!action.warning) return this.send(action)
    const { title, text } = action.warning
    const goesOn = await askToGoOn(title, text, ['Yes', 'No'])
    if (goesOn) await this.send(action)
    else if (goesOn === false) this.closeWithDetails()
  }

  /** The close control, the back key, the timer and "View Status" all end here. */
  closeConfirmDialogPopup() {
    if (!this.showConfirmDialog) return
    this.showConfirmDialog = false
    this.endTimer?.()
    void this.host.reload()
  }

  /** Call it when the screen is left. Only a result that is no success stays, until the user has read it. */
  end() {
    this.isAsking = false
    if (this.result?.outcome.state === 'accepted') this.showConfirmDialog = false
  }

  private closeWithDetails() {
    this.isAsking = false
    this.host.closeDetails()
  }

  private async send(action: ConfirmedAction<Subject>) {
    if (this.action !== action || this.isSending) return
    // The warning stays open when a notice leads to another screen, and can be answered there.
    if (!this.isAsking) return void toastservice.showWithButton(`${action.failure} Please try again.`)
    this.isSending = true
    this.passes(undefined)
    const outcome = await send({ from: this.host, restsOn: action.restsOn }, action.send)
    this.isSending = false
    if (outcome.cause === 'session-expired') return this.closeWithDetails()
    // The screen was left meanwhile, but the user must still learn what happened.
    if (!this.isAsking) return void toastservice.showWithButton(toastTextOf(action, outcome))

    this.closeWithDetails()
    if (outcome.state === 'refused') this.passes(toastTextOf(action, outcome))
    else this.showConfirmDialogPopup(action, outcome)
    // A refusal often means that the row was out of date, and an unknown outcome is looked up in the list.
    const isOutdated = !outcome.cause || outcome.cause === 'changed'
    if (outcome.state !== 'accepted' && isOutdated) void this.host.reload()
  }

  private showConfirmDialogPopup(action: ConfirmedAction<Subject>, outcome: Outcome) {
    this.result = markRaw({ action, outcome })
    this.showConfirmDialog = true
    this.endTimer?.()
    if (outcome.state === 'accepted')
      this.endTimer = this.host.lifespan.afterReading(RESULT_MS, this.closeConfirmDialogPopup)
  }
}

function toastTextOf({ message, failure, title }: ConfirmedAction, { state, reason, cause }: Outcome) {
  if (state === 'accepted') return message
  if (cause === 'changed') return reason
  if (state === 'refused') return `${failure} ${reason || 'Kindly contact administrator.'}`
  return `The outcome of "${title}" is unknown. Check your orders before you send it again.`
}
