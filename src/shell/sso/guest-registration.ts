import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { build } from '@/core/state/build'
import { AppsyncDbService } from '@/core/sync'
import { replyText } from '@/services/gateway'
import { guestData } from '@/services/records/login'
import { root } from '@/ui/stack'
import { becomeGuest, rememberGuest } from '../session/guest-session'
import { readyToLogIn } from '../session/login'
import {
  askGateway,
  bodyOf,
  forgetGuest,
  guestRequest,
  refusalOf,
  refusedText,
  setGuestLoginData,
} from './guest-login'

/** A guest registers with a mobile number. Inside a host app the number is a build setting, not typed. */
export const registration = {
  selectedCountry: '91',
  guestTelNo: build.hostGuestNumber,
  enteredOTP: '',
  invalidOTPCnt: 0,
  maxInvalidOTPAttempt: 3,
  autoVerifyOTP: false,
  enterManualOTP: false,
  showOTPDone: false,
  ShowOTPConfirm: false,
  timerStarted: false,
  timerValue: 0,
}
const state = registration

const request = (type: number) => ({
  ...guestRequest(),
  mobile: `+${state.selectedCountry}${state.guestTelNo}`,
  userId: state.guestTelNo,
  reqType: type,
})

const failedText = 'Unable to do Guest Login. Kindly try after some time.'

/** Asks for a one-time password. The gateway may hand it over at once, or let the guest in without one. */
export async function VerifyOTP() {
  try {
    await Promise.all([forgetGuest(), readyToLogIn()])
    const reply = await askGateway('setGuestRegDetail', { ...request(1), isSDKLogin: true })
    if (reply.status !== 'success') {
      toastservice.showAtBottom(refusalOf(reply))
    } else if (reply.data?.otp) {
      state.enteredOTP = reply.data.otp
      await validateOTP()
    } else {
      await setGuestLoginData({ ...reply, data: guestData({ ...reply.data, user_id: state.guestTelNo }) })
      toastservice.showAtBottom(replyText(reply))
      void AppsyncDbService.signingCognitoForTradingUser()
      root(c.C_S_PAGE_ROUTE_WATCHLIST)
    }
  } catch (error) {
    logError('SSOTokenService', 'VerifyOTP', error)
    state.showOTPDone = false
    toastservice.showAtBottom(refusedText)
  }
}

/** Checks the one-time password; an accepted one makes the guest's session. */
export async function validateOTP() {
  try {
    const reply = await askGateway('validateGuestOTP', { ...request(3), OTP: state.enteredOTP })
    if (reply.status !== 'success' || reply.code !== 's-101') return toastservice.showAtBottom(failedText)
    await becomeGuest(state.guestTelNo, reply.data?.access_token ?? '')
    await rememberGuest(state.guestTelNo, reply.data?.access_token ?? '')
    toastservice.showAtBottom(replyText(reply))
    state.enteredOTP = ''
    if (!state.autoVerifyOTP) state.enterManualOTP = !state.enterManualOTP
    state.showOTPDone = true
    void AppsyncDbService.signingCognitoForTradingUser()
    setTimeout(() => root(c.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING, { showBackButton: false }), 2000)
  } catch (error) {
    logError('SSOTokenService', 'validateOTP', error)
    if (bodyOf(error)?.status === 'error') countRefusal()
  }
}

function countRefusal() {
  if (++state.invalidOTPCnt <= state.maxInvalidOTPAttempt) return toastservice.showAtBottom(failedText)
  Object.assign(state, { invalidOTPCnt: 0, timerStarted: false, timerValue: 0 })
  void AlertService.showAlert(failedText)
}
