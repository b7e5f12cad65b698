import { toHex, toUtf8 } from '@/core/crypto/bytes'
import { d, g } from '@/core/state'
import { crashReports } from '@/platform/crash-reports'

/** Switches crash reports on and tags them with the user id and a hash of the device id. */
export async function registerCrash() {
  const { userId, sessionId } = g.User
  try {
    await crashReports.enable()
    // The device id is the password of a fingerprint login, so an outside service must never see it.
    const hash = await crypto.subtle.digest('SHA-256', toUtf8(d.DeviceUDID))
    if (g.User.sessionId === sessionId) await crashReports.user(`${userId}-${toHex(new Uint8Array(hash))}`)
  } catch (error) {
    console.error('Error in enabling crashlytics: ', error)
  }
}

/** Removes the tag, so that later crashes are not attributed to a user who has logged out. */
export const clearCrashUser = () => crashReports.user('').catch(() => {})
