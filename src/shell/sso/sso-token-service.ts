import { clsAPIParser, RestApiService } from '@/services/authentication'
import { forceLogin, readyToLogIn, showRefusal } from '../session/login'
import type { LoginResponse } from '../session/records'
import { beginSession, syncWatchlists } from '../session/session-set-up'

// Logins with a token from a host app. The caller tells the host the outcome and chooses the next screen.

export interface TokenRequest {
  user_id: string
  token?: string
}

/** Resolves with the final reply, whatever its status. */
export async function login(request: TokenRequest) {
  await readyToLogIn()
  return processLoginResponse(await RestApiService.getSSOLoginResponse(request), request)
}

/** A reply that the host has kept from the last run comes here too. */
export async function processLoginResponse(
  reply: LoginResponse,
  request: TokenRequest,
): Promise<LoginResponse> {
  if (reply.status !== 'success') showRefusal(reply)
  else if (reply.data?.logonstatus)
    return forceLogin(reply, request, clsAPIParser.getSSOLoginRequest, processLoginResponse)
  else if (await beginSession(reply)) await syncWatchlists(reply)
  return reply
}

export { doSSOGuestLogin, setGuestLoginData } from './guest-login'
