import { checkOtp } from '../public/otp/otp-check'
import { setTextDescription } from '../public/otp/otp-destination'
import { OtpStep, withResendHint } from '../public/otp/otp-step'
import { AuthenticationService } from '../session'
import { showError } from './refusal'
import { registration } from './registration'

/** The OTP step of a login that is waiting for its second factor. */
export class LoginOtpStep extends OtpStep {
  constructor() {
    super({
      send: () => AuthenticationService.OtpGenerate({}),
      verify: (otp) => checkOtp(otp),
      destination: () => setTextDescription(registration().mobile_no, registration().email),
    })
  }

  /** The login screens keep the typed code, and mark the field as well as showing the toast. */
  override refuse(text: string, isCodeRejected: boolean) {
    this.otpErr = isCodeRejected ? 'Please check the OTP.' : ''
    showError(withResendHint(text))
  }
}
