import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g, type TableDescriptor } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AppInitService } from '@/core/sync'
import { indianDay } from '@/platform/indian-time'
import { copyConfiguration, openDatabase } from '../start/kept-data'

const storedUnder = 'SQLITEMASTER'

let loading: { server: string; day: string; done: Promise<void> } | undefined

/**
 * Loads the database schema and updates the scrip master. Runs once per start, and again when a late configuration
 * names another server, or when a night has passed: the exchange lists new contracts, and lots and series change.
 */
export function loadDescriptor() {
  const server = settings.scripDatabaseServer
  const day = indianDay()
  if (loading?.server === server && loading.day === day) return loading.done
  const done = Promise.resolve(loading?.done).then(() =>
    safely('InitializePage', 'loadDescriptor', undefined, load),
  )
  loading = { server, day, done }
  return done
}

async function load() {
  await openDatabase() // uses the schema of the last start
  const isFirstStart = !g.sqliteMaster.length
  await askForDescriptor()
  if (!g.sqliteMaster.length) return
  void SqliteService.getDBFromURL()
  if (!isFirstStart) return
  // The configuration arrived before its tables existed; store it now for the next start.
  await SqliteService.createTables()
  await AppInitService.initializeApp()
  await copyConfiguration()
}

/** When offline, the schema of the last start is used. */
async function askForDescriptor() {
  try {
    const url = `${settings.scripDatabaseServer}scripbatch.json?random=${Date.now()}`
    const tables = await HttpService.getWithOutHeader<TableDescriptor[] | null>(url)
    if (!Array.isArray(tables) || !tables.length) return
    g.sqliteMaster = tables
    await LocalStorageService.setItem(storedUnder, tables)
  } catch (error) {
    logError('InitializePage', 'loadDescriptor', error)
    // The next login or return to the app asks again.
    if (loading) loading.day = ''
    const stored = await LocalStorageService.getItem<TableDescriptor[]>(storedUnder).catch(() => null)
    if (Array.isArray(stored) && stored.length) g.sqliteMaster = stored
  }
}
