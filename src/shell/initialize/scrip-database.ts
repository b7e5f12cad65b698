import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g, type TableDescriptor } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AppInitService } from '@/core/sync'
import { copyConfiguration, openDatabase } from '../start/kept-data'

const storedUnder = 'SQLITEMASTER'

/** Logins and returns to the app ask for a new build no sooner than this. */
const restMs = 60 * 60_000

let loading: { server: string; at: number; done: Promise<void> } | undefined

/**
 * Loads the database schema and updates the scrip master. Runs at the start, when a late configuration names another
 * server, and again while the app stays open: the exchange lists new contracts, and lots and series change. That is not
 * tied to the date, because a client may look in after midnight, hours before the day's master is published.
 */
export function loadDescriptor() {
  const server = settings.scripDatabaseServer
  if (loading?.server === server && Date.now() - loading.at < restMs) return loading.done
  const done = Promise.resolve(loading?.done).then(() =>
    safely('InitializePage', 'loadDescriptor', undefined, load),
  )
  loading = { server, at: Date.now(), done }
  return done
}

/** After a login or a return to the app. The screen that the client waits for loads first. */
export const renewScripMaster = () => void setTimeout(() => void loadDescriptor(), 5000)

async function load() {
  await openDatabase() // uses the schema of the last start
  const isFirstStart = !g.sqliteMaster.length
  const isAnswered = await askForDescriptor()
  // Without an answer nothing is new. A download that broke off is not begun again at each return to the app.
  if (!g.sqliteMaster.length || (!isAnswered && g.dbBuildVersion)) return
  void SqliteService.getDBFromURL()
  if (!isFirstStart) return
  // The configuration arrived before its tables existed; store it now for the next start.
  await SqliteService.createTables()
  await AppInitService.initializeApp()
  await copyConfiguration()
}

/** When offline, the schema of the last start is used. Returns whether the server has answered. */
async function askForDescriptor() {
  try {
    const url = `${settings.scripDatabaseServer}scripbatch.json?random=${Date.now()}`
    const tables = await HttpService.getWithOutHeader<TableDescriptor[] | null>(url)
    if (!Array.isArray(tables) || !tables.length) return true
    g.sqliteMaster = tables
    await LocalStorageService.setItem(storedUnder, tables)
    return true
  } catch (error) {
    logError('InitializePage', 'loadDescriptor', error)
    // The next login or return to the app asks again.
    if (loading) loading.at = 0
    const stored = await LocalStorageService.getItem<TableDescriptor[]>(storedUnder).catch(() => null)
    if (Array.isArray(stored) && stored.length) g.sqliteMaster = stored
    return false
  }
}
