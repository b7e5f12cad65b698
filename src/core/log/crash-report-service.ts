import { d, g } from '@/core/state'
import { crashReports } from '@/platform/crash-reports'

/** Switches crash reports on and marks them with the user and the phone. */
export async function registerCrash() {
  try {
    if (!(await crashReports.enabled())) await crashReports.enable()
    await crashReports.user(`${g.User.userId}-${d.DeviceUDID}`)
  } catch (error) {
    console.error('Error in enabling crashlytics: ', error)
  }
}
