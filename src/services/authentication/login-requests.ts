import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { build } from '@/core/state/build'
import type { LoginRecord } from '../records'
import { encryptedSecret } from './secrets'
import { apiKey, device, product, source } from './sent-by'

/** One-time values and tokens are not encrypted. */
const sentInClear = ['REGISTER', 'TOTP', 'OTP', 'OTP_TOKEN', 'TP_OTP', 'SESSION_TOKEN']

/** The broker may want passwords encrypted; the login type then says so. */
function secrets({ login_type, password, second_auth, second_auth_type }: LoginRecord) {
  if (!settings.encryptsSecrets || login_type === 'TOKEN') return { login_type, password, second_auth }
  const encrypts = second_auth && second_auth_type && !sentInClear.includes(second_auth_type)
  return {
    login_type: login_type === 'TP_TOKEN' ? login_type : `${login_type}_TDES`,
    password: encryptedSecret(password),
    second_auth: encrypts ? encryptedSecret(second_auth) : second_auth,
  }
}

const isIos = () => d.DevicePlatform.toLowerCase() === 'ios' || g.PlatformMode === 'ios'

/** Writes the key that is sent into the record: a login refused for its key is repeated when there is another. */
export const getLoginRequest = (login: LoginRecord) =>
  safely('clsAPIParser', 'getLoginRequest', null, () => {
    const { user_id, UDID, second_auth_type, secret_enc, sso_response = '' } = login
    Object.assign(login, apiKey())
    return {
      user_id,
      ...secrets(login),
      ...apiKey(),
      ...source(),
      UDID,
      second_auth_type,
      secret_enc,
      [isIos() ? 'iosversion' : 'version']: d.AppVersion,
      build_version: g.buildVersion,
      ...product,
      ...device(),
      sso_response,
    }
  })

export type LoginRequest = NonNullable<ReturnType<typeof getLoginRequest>>

export const getSSOLoginRequest = ({ user_id, token }: { user_id: string; token?: string }) =>
  safely('clsAPIParser', 'getSSOLoginRequest', null, () => ({
    user_id,
    login_type: 'TP_TOKEN',
    password: token || build.hostToken,
    ...apiKey(),
    ...source(),
  }))
