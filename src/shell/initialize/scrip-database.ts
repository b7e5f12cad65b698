import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g, type TableDescriptor } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AppInitService } from '@/core/sync'
import { copyConfiguration } from '../start/kept-data'

const storedUnder = 'SQLITEMASTER'

/** What the phone's databases look like, as the server describes it; without a connection as it did last time. */
export async function loadDescriptor() {
  const isFirstStart = !g.sqliteMaster.length
  try {
    const url = `${settings.scripDatabaseServer}scripbatch.json?random=${Date.now()}`
    const tables = await HttpService.getWithOutHeader<TableDescriptor[] | null>(url)
    if (!Array.isArray(tables) || !tables.length) return
    g.sqliteMaster = tables
    await LocalStorageService.setItem(storedUnder, tables)
  } catch (error) {
    logError('InitializePage', 'loadDescriptor', error)
    const stored = await LocalStorageService.getItem<TableDescriptor[]>(storedUnder).catch(() => null)
    if (Array.isArray(stored) && stored.length) g.sqliteMaster = stored
  }
  if (!isFirstStart || !g.sqliteMaster.length) return
  // The configuration came before there were tables to keep it in: the next start should find it.
  await SqliteService.createTables()
  await AppInitService.initializeApp()
  await copyConfiguration()
}
