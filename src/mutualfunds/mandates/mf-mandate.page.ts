import { checkGuestMode } from '@/core/guest-gate'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { back } from '@/ui/stack'
import type { MandateMessage } from '../public/mandate'

/** The client's mandates on a page of their own. */
export class MfMandatePage extends Screen {
  readonly mandateScreenFilter = { filter: 'VR', page: 'MFDB' } as const
  MandateRegCompleted = false
  /** Guests have no mandates to load, and are sent back. */
  readonly isGuest = g.User.isGuestUser

  onDidEnter() {
    if (checkGuestMode()) back()
  }

  receiveMessage(message?: MandateMessage) {
    if (message?.isMandateRegCompleted) this.MandateRegCompleted = true
    else back()
  }

  showMandate() {
    this.MandateRegCompleted = false
  }
}
