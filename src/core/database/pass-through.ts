import { openDatabase, platform } from './connections'

// What the phone's database service could be asked for beyond rows. The app's databases are plain files that nobody
// encrypts, renames or copies, so the service offers only the connections.

export const createNCConnection = (database: string, _version: number) => openDatabase(database)
export const createConnection = (database: string, _encrypted: boolean, _mode: string, _version: number) =>
  openDatabase(database)

const notOnThisPhone = async (..._request: unknown[]): Promise<never> => {
  throw new Error(`Not implemented for ${platform} platform`)
}
const onlyOnTheWeb = async (..._request: unknown[]): Promise<never> => {
  throw new Error(`not implemented for this platform: ${platform}`)
}

export {
  notOnThisPhone as isSecretStored,
  notOnThisPhone as setEncryptionSecret,
  notOnThisPhone as changeEncryptionSecret,
  notOnThisPhone as getMigratableDbList,
  notOnThisPhone as addSQLiteSuffix,
  notOnThisPhone as deleteOldDatabases,
  onlyOnTheWeb as initWebStore,
  onlyOnTheWeb as saveToStore,
}
