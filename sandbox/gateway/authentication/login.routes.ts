/*
 * Offers the routes around a login: the login itself, logout, sending and verifying one-time
 * passwords, and the client's profile and balance. Open routes find the client from the request
 * body, a path parameter or a signed token; secured ones are handed the client by the gateway. A
 * verified one-time password is answered with a token that later requests show in its place.
 */
import {
  AUTHENTICATION,
  C_S_API_AUTHENTICATION,
  C_S_API_AUTHENTICATION_BALANCE,
  C_S_API_AUTHENTICATION_OTP_VERIFY,
  C_S_API_AUTHENTICATION_PROFILE,
  C_S_API_AUTHENTICATION_SEND_OTP,
} from '@/core/constants/service-paths'
import { accountsOf, clients, type Client } from '../../accounts/client'
import { sessions } from '../../accounts/sessions'
import { fundsOf } from '../../exchange/funds'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, open, secured, success, textOf } from '../gateway'
import { login } from './login'
import { checkApiKey, checkOtp, otpToken, sendOtp, tokenFor } from './secrets'

const here = `${AUTHENTICATION}v1`

/** The client whom a request without a session names; guesses learn nothing from the refusal. */
export function namedClient(call: Call, message = 'Invalid details. Please try again'): Client {
  // The key comes first, so a caller without it cannot find out which user ids exist.
  checkApiKey(call)
  const client = clients.find(textOf(fieldsOf(call.body).user_id))
  // A guest is refused in the same words as an unknown id, because guests have no password or
  // M-PIN to work with.
  if (!client || client.guest) throw new Refusal(400, message)
  return client
}

export const routes = [
  open('POST', `${here}${C_S_API_AUTHENTICATION}`, (call) => login(call)),
  open('POST', `${AUTHENTICATION}:tenant/v1/applogin`, (call) =>
    login(call, fieldsOf(call.body).forceLogin === true),
  ),
  secured('DELETE', `${here}${C_S_API_AUTHENTICATION}`, (_call, _client, session) => {
    sessions.end(session)
    return success(undefined, { message: 'You are logged out.' })
  }),

  /** Keyed by the registration token of the login's first step, whose first part is the client. */
  open('POST', `${here}${C_S_API_AUTHENTICATION_SEND_OTP}`, (call) => {
    checkApiKey(call)
    const token = textOf(fieldsOf(call.body).register_token)
    // The token reads "ZOLT01.<moment>.<signature>". The first two parts are enough to build it
    // again, and the comparison below fails if either was altered or the password has changed
    // since.
    const client = clients.find(token.split('.')[0] ?? '')
    if (!client || tokenFor('register', client, token.split('.')[1]) !== token)
      throw new Refusal(401, 'INCORRECT PASSWORD TOKEN.')
    sendOtp(client.userId)
    return success(undefined, { message: 'OTP sent' })
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_OTP_VERIFY}`, (call) => {
    const client = namedClient(call)
    // Throws unless the code is right, and spends it, so the token below is made at most once for
    // each code sent.
    checkOtp(client.userId, textOf(fieldsOf(call.body).otp))
    return success(otpToken(client), { code: 's-101', message: 'OTP verified' })
  }),

  secured('GET', `${here}${C_S_API_AUTHENTICATION_PROFILE}`, (_call, client) => success(profileOf(client))),
  secured('GET', `${here}${C_S_API_AUTHENTICATION_BALANCE}`, (_call, { ledger }) => success(fundsOf(ledger))),
  open('GET', `${AUTHENTICATION}:tenant/v1/getUserDetails/:id`, ({ params }) => {
    const client = clients.find(params.id ?? '')
    return client && !client.guest
      ? { status: 1, result: { user_id: client.userId, alias_id: client.aliasId } }
      : { status: 0, message: 'Incorrect User Id.' }
  }),
]

/**
 * Defined after the routes that use it, which works because their handlers run only once the
 * module has loaded.
 */
const profileOf = (client: Client) => ({
  user_name: client.name,
  email: client.email,
  mobile_no: client.mobile,
  pan: client.pan,
  address: client.address,
  bank_details: client.banks.map(({ name, account }) => ({ bank_name: name, account_no: account })),
  dp_details: accountsOf(client).map(({ id, account, name }, i) => ({
    dpId: id,
    clientBeneficiaryId: account,
    dpType: name,
    dpName: 'Practice Depository Services',
    defaultDP: i === 0,
  })),
  productAllowed: 4,
  mf_details: { bseTransactionMode: client.fundMode },
})
