/*
 * Signs a visitor up as a guest by mobile number. VerifyOTP registers the number; the reply either
 * carries session data, which leads straight to enter, or opens the OTP step. There validateOTP
 * checks the code and then calls enter too, which sets up the session, stores it and opens the
 * landing page. The flag showOTPDone tells enter which of the two ways was taken.
 */
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { app } from '@/platform/app'
import { replyText } from '@/services/gateway'
import {
  askGateway,
  becomeGuest,
  guestRequest,
  openGuestLandingPage,
  refusalOf,
  refusedText,
  rememberGuest,
  type GuestReply,
} from '@/shell/public/login/guest'
import { dismissError, readyToLogIn } from '@/shell/public/login/login'
import { openRegistration } from '@/shell/public/open-registration'
import { root } from '@/ui/stack'
import { GuestOtpStep } from './guest-otp-step'

/** Signs a visitor up as a guest, with a mobile number and an OTP. */
export class HomePage extends Screen {
  guestTelNo = ''
  isSending = false
  showOTPDone = false
  readonly step = new GuestOtpStep({
    send: () => this.sendAgain(),
    verify: (otp) => validate(this.guestTelNo, otp),
    destination: () => `OTP sent to ${masked(this.guestTelNo)}`,
  })

  get isComplete() {
    return this.guestTelNo.length === 10
  }
  get registration() {
    const { ekycurl, ekyctext } = settings.accountOpening ?? {}
    return ekycurl
      ? { text: ekyctext || "Haven't registered yet?", link: 'Click here' }
      : { text: "Haven't registered yet? Click here to", link: 'Register' }
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('HOME', 'HOME')
  }

  onWillEnter() {
    void app.hideSplash().catch(() => undefined)
  }

  onWillLeave() {
    this.step.close()
    dismissError()
  }

  onBack() {
    // Without an open OTP entry the result is showOTPDone, which is true between an accepted code
    // and the landing page.
    if (this.step.ShowOTPConfirm) this.goBack()
    else return this.showOTPDone
    return true
  }

  goBack() {
    dismissError()
    this.step.close()
  }

  async VerifyOTP() {
    // A second tap while a request is running does nothing, so it cannot ask for another OTP.
    if (this.isSending || !this.isComplete) return
    this.isSending = true
    try {
      const reply = await register(this.guestTelNo)
      if (this.lifespan.isAway) return
      if (reply.status !== 'success') toastservice.showAtBottom(refusalOf(reply))
      else if (reply.data) await this.enter(reply)
      else this.step.open()
    } catch {
      if (!this.lifespan.isAway) toastservice.showAtBottom(refusedText)
    } finally {
      this.isSending = false
    }
  }

  private async sendAgain() {
    // A failed request becomes an error reply, so the step gets a status and a message instead of
    // a rejection.
    const reply = await register(this.guestTelNo).catch((): GuestReply => ({ status: 'error' }))
    if (reply.status !== 'success') return { status: reply.status, message: refusalOf(reply) }
    if (reply.data && !this.lifespan.isAway) await this.enter(reply)
    return { status: reply.status }
  }

  async validateOTP() {
    const reply = await this.step.verifyOTP()
    if (!reply) return
    // Set before enter runs, because enter reads it to drop the reply's message and to delay the
    // landing page.
    this.showOTPDone = true
    try {
      await this.enter(reply)
    } catch {
      // No session came about, so the flag is taken back; otherwise onBack would go on returning
      // true.
      this.showOTPDone = false
      toastservice.showAtBottom(refusedText)
    }
  }

  /** Opens the guest's session and first screen. */
  private async enter(reply: GuestReply) {
    const token = reply.data?.access_token ?? ''
    const message = replyText(reply)
    // The session has to be set up first: if this rejects, nothing is remembered, no topic is
    // published and the landing page stays closed.
    await becomeGuest(this.guestTelNo, token)
    await rememberGuest(this.guestTelNo, token)
    for (const topic of ['MENU_THEME', 'MENU_FONT_ZOOM'] as const) g.pubsub.publish(topic)
    g.pubsub.publish('TOPIC_SUBSCRIBE', 'guest')
    if (!this.showOTPDone && message) toastservice.showAtBottom(message)
    // After a typed code the finished state stays for a second; a guest let in without one moves
    // on with no added delay.
    this.after(this.showOTPDone ? 1000 : 0, openGuestLandingPage)
  }

  goSignin() {
    root(c.C_S_PAGE_ROUTE_LOGIN)
  }

  doRegistration() {
    openRegistration(settings.accountOpening)
  }
}

/**
 * 9876543210 becomes 98XXXXXX10.
 */
const masked = (number: string) => `${number.slice(0, 2)}XXXXXX${number.slice(-2)}`

const requestOf = (mobile: string, reqType: number) => ({
  ...guestRequest(),
  mobile,
  userId: mobile,
  templateId: settings.guestTemplate || g.User.guestTemplateId,
  reqType,
})

/** Asks the gateway to send an OTP. It may let the guest in at once: `data` then has the session's token. */
async function register(mobile: string) {
  // All three must finish before the request goes out. If one rejects, no OTP is requested and the
  // caller handles the failure.
  await Promise.all([
    readyToLogIn(),
    LocalStorageService.remove(c.LOCAL_STORAGE_USER_DETAILS),
    LocalStorageService.removeMatchKey('PROFILE_PICTURE'),
  ])
  return askGateway('setGuestRegDetail', requestOf(mobile, 1))
}

/**
 * Sends the same fields as the registration, with the code added and another reqType.
 */
const validate = (mobile: string, OTP: string) =>
  askGateway('validateGuestOTP', { OTP, ...requestOf(mobile, 3) })
