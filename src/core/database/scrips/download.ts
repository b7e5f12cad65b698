import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { g, type TableDescriptor } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { sqlite } from '@/platform/database/sqlite'
import { openDatabase, scripDB } from '../connections'
import { getTableInfo } from '../tables'
import { indexScript, placesTable } from './index-script'

/** The scrip master on the phone is whole, index and all. */
let isReady = false
let load: Promise<boolean> | undefined
let hasChecked = false
/** The master was switched off when it should have been checked. */
let isCheckOwed = false

/** Decided anew for each question: the server can switch the phone's scrip master off and on. */
export function answersFromPhone() {
  if (g.sqliteMode !== 'true') return false
  if (isCheckOwed) void getDBFromURL()
  return isReady
}

/**
 * Brings the scrip master up to the build that the server has announced. False when that failed; then the gateway
 * goes on answering, or the old build does. Whoever asks during a load waits for the same one.
 */
export function getDBFromURL(): Promise<boolean> {
  hasChecked = true
  return (load ??= bringUpToDate().finally(() => (load = undefined)))
}

/** After a failed load. The first check after the start needs no reminder, and only it knows the server's build. */
export async function restartScripOnboard(state: string) {
  if (state === c.SCRIP_ONBOARD_FAILED && hasChecked) void getDBFromURL()
}

async function bringUpToDate() {
  isCheckOwed = g.sqliteMode !== 'true'
  if (isCheckOwed) return true
  try {
    await LocalStorageService.setItem(c.SCRIP_ONBOARD_KEY, c.SCRIP_ONBOARD_INPROGRESS)
    const info = getTableInfo('scripmaster')
    await findMaster(String(info.dbBuildVersion))
    if (!isReady) await install(info)
    return true
  } catch (error) {
    console.error('Error: getDBFromURL() > ', error)
    // The storage may be full: that can be why it failed.
    await LocalStorageService.setItem(c.SCRIP_ONBOARD_KEY, c.SCRIP_ONBOARD_FAILED).catch(() => undefined)
    // After a download that failed, the old master is there.
    await findMaster()
    return false
  }
}

/** Opening would create an empty one. A master that can't be read is none. If a build is due, no other may answer. */
async function findMaster(due?: string) {
  try {
    const isThere =
      (await sqlite.exists(scripDB)) && (await (await openDatabase(scripDB)).hasTable(placesTable))
    const build = String(await LocalStorageService.getItem(c.SCRIP_ONBOARD_DATE))
    // Decided before the build is named: open screens then ask again at once.
    isReady = isThere && (!due || build === due)
    if (isThere) g.dbBuildVersion = build
  } catch {
    isReady = false
  }
}

/** The build counts as installed once its index is there: a load that is cut off begins anew at the next start. */
async function install(info: TableDescriptor) {
  await sqlite.install(scripDB, `${settings.scripDatabaseServer}SM.zip`)
  await (await openDatabase(scripDB)).build(indexScript(info))
  const build = info.dbBuildVersion as string | number
  await LocalStorageService.setItem(c.SCRIP_ONBOARD_DATE, build)
  // Looked up in the old master: lots and series may have changed.
  g.profileScrip.Clear()
  g.User.HoldingScrips = []
  g.dbBuildVersion = String(build)
  isReady = true
}
