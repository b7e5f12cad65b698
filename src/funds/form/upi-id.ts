import { isHttpFailure, serverMessage } from '@/core/http/http-failure'
import { Model } from '@/core/screen'
import { isRefused, replyText, TransactionService } from '@/services'
import { recall } from './remembered'

const invalid = 'Invalid UPI ID'

/** Why the gateway does not take the id, or "". */
async function problemWith(upiId: string) {
  try {
    const reply = await TransactionService.validateUPIID({ upiId })
    if (isRefused(reply)) return replyText(reply) || invalid
    return reply?.data?.valid === false ? invalid : ''
  } catch (error) {
    const isRefusal = isHttpFailure(error) && error.status >= 400 && error.status < 500
    return (isRefusal && serverMessage(error)) || 'The UPI ID could not be checked. Please try again.'
  }
}

/** The UPI id that a payment or a bid is made with, and its sheet. */
export class UpiId extends Model {
  UPIID: string
  /** A modified bid keeps the id that it was placed with. */
  readonly disabledUPI: boolean
  showUPIIdPopUp = false
  UPIValidationMessage = ''
  isChecking = false

  constructor(fixedId?: string) {
    super()
    this.UPIID = fixedId ?? ''
    this.disabledUPI = fixedId !== undefined
  }

  async load() {
    const stored = await recall('UPIID')
    if (!this.disabledUPI) this.UPIID ||= stored
  }

  get validUPIID() {
    return this.disabledUPI || /^[\w.-]+@[\w.-]+$/.test(this.UPIID)
  }

  getUPIIDvalue(text: string) {
    this.UPIID = text.trim()
    this.UPIValidationMessage = ''
  }

  /** Resolves with the id if the gateway accepts it, and the user has neither changed it nor closed the sheet meanwhile. */
  async check() {
    const id = this.UPIID
    if (this.isChecking || !this.validUPIID) return undefined
    if (this.disabledUPI) return id
    this.isChecking = true
    const problem = await problemWith(id)
    this.isChecking = false
    if (id !== this.UPIID || !this.showUPIIdPopUp) return undefined
    this.UPIValidationMessage = problem
    return problem ? undefined : id
  }
}
