import { atMost } from '@/core/at-most'
import { SqliteService } from '@/core/database'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AppInitService } from '@/core/sync'
import {
  mergeConfiguration,
  mergeMessages,
  type ConfigurationRow,
  type MessageRow,
} from '@/core/sync/masters'
import { inTurn } from '@/core/sync/mirror'

// Data from the last run is in the database, which is slow to open. The first screen needs only the configuration, so a
// copy of that is kept in key-value storage.

const storedUnder = 'configurationCopy'

interface Copy {
  server: string
  configuration: ConfigurationRow[]
  messages: MessageRow[]
}

let opening: Promise<unknown> | undefined
/** Opens the database once. If that fails, the app continues without the stored data. */
export function openDatabase() {
  opening ??= SqliteService.initializePlugin()
    .then(SqliteService.seedDatabase)
    .catch(() => undefined)
  return opening
}

/** False after a first start whose configuration request failed. */
export const hasConfiguration = () => g.dConfigMaster.Count() > 0

/** Restores the copy of this server's configuration. Returns false when there is none or it is unreadable. */
export const bringBackConfiguration = () =>
  safely('InitializePage', 'bringBackConfiguration', false, async () => {
    const copy = await LocalStorageService.getItem<Copy>(storedUnder)
    if (copy?.server !== g.VirtualDirectory || !copy.configuration.length) return false
    mergeConfiguration(copy.configuration)
    mergeMessages(copy.messages)
    return true
  })

/** The database overrides the copy, so that keys removed by the broker drop out of the next copy. */
export const copyConfiguration = () =>
  inTurn(async () => {
    const configuration = await SqliteService.getItems<ConfigurationRow>('appinfos')
    if (!configuration.length) return
    const messages = await SqliteService.getItems<MessageRow>('msginfos')
    const copy: Copy = { server: g.VirtualDirectory, configuration, messages }
    await LocalStorageService.setItem(storedUnder, copy)
  })

let loading: Promise<boolean | undefined> | undefined

/**
 * Restores configuration, watchlists, preferences and cached replies from the database, once. Returns true when there
 * was a configuration. A session must wait for this: the data may be another user's and must then be cleared.
 */
export function loadKeptData() {
  loading ??= atMost(5000, openDatabase()).then(() => atMost(5000, AppInitService.initializeAppUsingSqlite()))
  return loading
}
