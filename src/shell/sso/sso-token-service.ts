import { toastservice } from '@/core/dialogs'
import { RestApiService } from '@/services/authentication'
import { forceLogin, readyToLogIn } from '../session/login'
import type { LoginResponse } from '../session/records'
import { beginSession, bringLists } from '../session/session-set-up'

// Logins with a token that a host app hands over. The host learns the outcome; which screen follows is decided by
// whoever has asked for the login.

export interface TokenRequest {
  user_id: string
  token?: string
}

/** Resolves with the reply that decided, whatever its status. */
export async function login(request: TokenRequest) {
  await readyToLogIn()
  return processLoginResponse(await RestApiService.getSSOLoginResponse(request), request)
}

/** A reply that the host has kept from the last run comes here too. */
export async function processLoginResponse(
  reply: LoginResponse,
  request: TokenRequest,
): Promise<LoginResponse> {
  if (reply.status !== 'success') toastservice.showWithButtonDismissOnPageChange(reply.errorString ?? '')
  else if (reply.data?.logonstatus) return forceLogin(reply, request, processLoginResponse)
  else if (await beginSession(reply)) await bringLists(reply)
  return reply
}

export { doSSOGuestLogin, setGuestLoginData } from './guest-login'
export { validateOTP, VerifyOTP } from './guest-registration'
export { InitiateSocketConnection } from '../session/session-set-up'
export { subscribeAlerts } from '../session/alert-hook'
export { getEQSIPScripMaster, getEQSIPSettingDetails, getIntropDetails } from '../session/loads'
