import type { SQLiteConnection } from '@capacitor-community/sqlite'
import { PlatformError } from '../error'
import { plugin } from '../plugin'
import { onPhone } from '../runtime'

/** What a phone's database service does with whole files: pass phrases, foreign files, files of older apps. */
export type Upkeep = Pick<
  SQLiteConnection,
  | 'isSecretStored'
  | 'setEncryptionSecret'
  | 'changeEncryptionSecret'
  | 'createConnection'
  | 'createNCConnection'
  | 'getMigratableDbList'
  | 'addSQLiteSuffix'
  | 'deleteOldDatabases'
>

/** A browser has no such files: there the error is `missing`. */
export async function upkeep<T>(work: (service: Upkeep) => Promise<T>): Promise<T> {
  if (!onPhone) throw new PlatformError('missing', 'Not implemented for web platform')
  return plugin(
    () => import('@capacitor-community/sqlite'),
    ({ SQLiteConnection, CapacitorSQLite }) => work(new SQLiteConnection(CapacitorSQLite)),
  )
}
