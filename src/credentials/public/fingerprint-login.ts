import { clsConstants as c } from '@/core/constants'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { setFingerprintLogin } from '@/services/authentication/recovery'
import { isRefused } from '@/services/gateway'
import { savedUser, saveUser, type SavedUserRecord } from '@/shell/public/login/saved-user'

/** Asks the gateway to change the fingerprint login. Only a refusal is a failure: no word for success is agreed. */
async function send({ groupId, userId }: SavedUserRecord, device: { udid: string; otp?: string }) {
  const reply = await setFingerprintLogin({ groupId, userId, ...device })
  if (isRefused(reply)) throw reply
}

/** The record may have been changed while the gateway was working, so it is read again. */
async function store(user: SavedUserRecord, changes: Partial<SavedUserRecord>) {
  await saveUser({ ...((await savedUser(user.userId)) ?? user), ...changes })
}

/** Lets the user log in by fingerprint or face on this phone. `otp` is the token of a verified OTP. */
export async function enableFingerprint(user: SavedUserRecord, otp: string) {
  // "NULL" as device id would switch the login off.
  if (!d.DeviceUDID) throw 'This phone has no id, so fingerprint login cannot be enabled.'
  await send(user, { udid: d.DeviceUDID, otp })
  await store(user, { MPINEnable: 'Y', Fingerprint: 'Y' })
}

/**
 * Switches the fingerprint login of the logged-in user off, at the gateway and then on this phone. Rejects when the
 * gateway refuses or cannot be reached; the phone can then still log in by fingerprint, so the switch must stay on.
 */
export async function disableFingerprint() {
  const user = await savedUser(g.User.userId)
  if (!user) throw 'User Details not found!'
  await send(user, { udid: 'NULL' })
  await store(user, { Fingerprint: 'N' })
  // The offer after a login may appear again.
  await LocalStorageService.remove(`${c.LOCAL_STORAGE_FINGERPRINT_POPUP}_${user.userId}`)
}
