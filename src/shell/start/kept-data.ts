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
import { atMost } from './at-most'

// What the phone has kept since the last time lies in its database, which takes a moment to open. The first screen needs
// only the configuration; a copy of that is at hand at once.

const storedUnder = 'configurationCopy'

interface Copy {
  server: string
  configuration: ConfigurationRow[]
  messages: MessageRow[]
}

let opening: Promise<unknown> | undefined
/** Errors of the database cost the app what was kept there, and nothing else. */
export function openDatabase() {
  opening ??= SqliteService.initializePlugin()
    .then(SqliteService.seedDatabase)
    .catch(() => undefined)
  return opening
}

/** A first start on a bad line may have been left without one. */
export const hasConfiguration = () => g.dConfigMaster.Count() > 0

/** True when there was a copy of this server's configuration. One that can't be read counts as none. */
export const bringBackConfiguration = () =>
  safely('InitializePage', 'bringBackConfiguration', false, async () => {
    const copy = await LocalStorageService.getItem<Copy>(storedUnder)
    if (copy?.server !== g.VirtualDirectory || !copy.configuration.length) return false
    mergeConfiguration(copy.configuration)
    mergeMessages(copy.messages)
    return true
  })

/** The database has the last word: what the broker has taken out of his configuration is not in the next copy. */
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
 * Brings back configuration, lists, preferences and replies from the database, once. True when there was a
 * configuration. No session may begin before: what is brought back may be somebody else's, and has to be forgotten.
 */
export function loadKeptData() {
  loading ??= atMost(5000, openDatabase()).then(() => atMost(5000, AppInitService.initializeAppUsingSqlite()))
  return loading
}
