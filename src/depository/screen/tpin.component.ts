import { AlertService } from '@/core/dialogs'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services'
import { getUserProfileData } from '@/shell/public/user/user-profile'

const waitSeconds = 10

/** Requests a new PIN for CDSL's page. */
export class TpinComponent extends Widget {
  enableTPINRequest = true
  timerValue = 0
  /** Set while the count-down runs. */
  timer?: ReturnType<typeof setInterval>

  /** The profile names the account. The login may have failed to load it. */
  async onCreate() {
    if (!g.User.profileDPDetails.length) await getUserProfileData()
  }

  get isCDSLMode() {
    return g.User.profileDPDetails[0]?.dpType === 'CDSL'
  }

  async generateTPIN() {
    const [account] = g.User.profileDPDetails
    if (!account || !this.enableTPINRequest) return
    this.enableTPINRequest = false
    const reply = await nonTransactionService
      .generateTPIN({
        boid: account.clientBeneficiaryId,
        pan: g.User.PAN,
        dpid: account.dpId,
        dp_type: account.dpType,
      })
      .catch(() => undefined)
    if (reply?.status !== 'success') {
      this.enableTPINRequest = true
      return AlertService.showAlert('There is some error from CDSL. Kindly try after some time.')
    }
    if (this.lifespan.phase !== 'gone') this.startTimer()
    return AlertService.showAlert(
      'CDSL has just sent a new TPIN to your Registered Mobile Number and E-mail address. This is reusable PIN and not an OTP.',
      'TPIN Request Sent!',
    )
  }

  onDestroy() {
    clearInterval(this.timer)
  }

  /** The timer is not one of `every`: the button must come back even if another screen was on top meanwhile. */
  private startTimer() {
    this.timerValue = waitSeconds
    this.timer = setInterval(() => {
      if (this.timerValue > 0) return void this.timerValue--
      clearInterval(this.timer)
      this.timer = undefined
      this.enableTPINRequest = true
    }, 1000)
  }
}
