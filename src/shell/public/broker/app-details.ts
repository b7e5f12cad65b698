import { settings } from '@/core/settings'
import { d, g } from '@/core/state'

export type DetailRow = [label: string, value: string]

/** How this app is set up and connected, for the help desk and for developers. */
export function appDetails(): DetailRow[] {
  const { User } = g
  const yesNo = (value: boolean) => (value ? 'Connected' : 'Not connected')
  return [
    ['Server', g.VirtualDirectory],
    ['Broadcast', User.broadcastSocketUrl],
    ['Broadcast state', String(g.broadcastState)],
    ['Broadcast socket', yesNo(g.isBroadcastConnected)],
    ['Order messages', User.messageSocketUrl],
    ['Message socket', yesNo(g.isSocketIOConnected)],
    ['Redis', yesNo(g.isRedisConnected)],
    ['Manager', User.managerIP],
    ['Tenant', g.ComId],
    ['SubTenant', g.SubComId],
    ['Environment', g.ENVMODE],
    ['Version', settings.shownVersion],
    ['App version', d.AppVersion],
    ['Build', g.buildVersion],
    ['Build date', g.buildDate],
    ['Package', d.AppPackageName],
    ['Scrip database', g.dbBuildVersion],
    ['Database server', settings.scripDatabaseServer],
    ['Web view', d.DeviceWebViewVersion],
    // The device id is the password of a fingerprint login, and these rows end up in screenshots.
    ['UDID', d.DeviceUDID && `••••${d.DeviceUDID.slice(-4)}`],
    ['User', `${User.userName} ${User.userId} ${User.aliasID}`.trim()],
    ['Login time', User.loginTime ?? ''],
    ['Guest', String(User.isGuestUser)],
  ]
}
