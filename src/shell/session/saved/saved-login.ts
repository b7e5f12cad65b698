import { CommonMethods } from '@/core/common'
import { clsConstants } from '@/core/constants'
import type { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { biometrics } from '@/platform/senses/biometrics'
import type { LoginData, SavedUserRecord } from '../records'
import { checkUserList, savedUser, saveUser } from './saved-users'

/** Saves the user who has just logged in, with the quick logins available next time. */
export async function rememberLogin(data: LoginData) {
  const user = g.User
  const known = await savedUser(user.userId)
  if (known) user.lastLoginTime = known.LastLoginTime
  user.freshLoggedInUser = !known
  const record: SavedUserRecord = { ...known, ...(await recordOf(user, data)) }
  await saveUser(record)
  checkUserList()
  await verifyFingerPrintAvalOnDevice(record)
}

async function recordOf(user: clsUser, data: LoginData): Promise<SavedUserRecord> {
  const { userId, aliasID, groupId, userName, loginTime = '' } = user
  const hasMpin = data.mpin_enabled === true
  const hasAuthenticator = ['TOTP', 'TOTP_OPT'].includes(data.ptnType) && data.totp_enabled === true
  return {
    userId,
    aliasID,
    groupId,
    userName,
    MPINEnable: hasMpin ? 'Y' : 'N',
    mpinInvalidAttempt: hasMpin ? (data.mpinInvalidAttempt ?? 0) : 0,
    Fingerprint: data.fingerprint_enabled ? 'Y' : 'N',
    TOTPEnable: hasAuthenticator ? 'Y' : 'N',
    LastLoginTime: loginTime,
    // Without a new token the old one stays.
    ...(data.session_token && { session_token: await CommonMethods.generatetoken(data.session_token, 1) }),
  }
}

/** Decides whether to offer fingerprint login: not right after the M-PIN was set, and not once it was declined. */
async function verifyFingerPrintAvalOnDevice({ userId, Fingerprint, MPINEnable }: SavedUserRecord) {
  if (!(await biometrics.available())) return
  const wanted = await LocalStorageService.getItem(
    `${clsConstants.LOCAL_STORAGE_FINGERPRINT_POPUP}_${userId}`,
  )
  const declined = wanted !== null && (!wanted || wanted === 'false')
  g.isFngStatus = Fingerprint === 'N' && MPINEnable === 'Y' && !g.firstMPINSet && !declined
  g.firstMPINSet = false
}
