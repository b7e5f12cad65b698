import { upkeep, type Upkeep } from '@/platform/database/sqlite-upkeep'
import { native, platform } from './connections'

// What the phone's database service can be asked for beyond rows. The app's own two databases need none of it.

async function ask<T>(work: (service: Upkeep) => Promise<T>) {
  if (!native) throw new Error(`Not implemented for ${platform} platform`)
  return upkeep(work)
}

export const isSecretStored = () => ask((service) => service.isSecretStored())
export const setEncryptionSecret = (phrase: string) => ask((service) => service.setEncryptionSecret(phrase))
export const changeEncryptionSecret = (phrase: string, oldPhrase: string) =>
  ask((service) => service.changeEncryptionSecret(phrase, oldPhrase))

export const getMigratableDbList = (folder: string) =>
  ask(async (service) => {
    if (!folder) throw new Error('You must provide a folder path')
    return service.getMigratableDbList(folder)
  })
export const addSQLiteSuffix = (folder = 'default', names: string[] = []) =>
  ask((service) => service.addSQLiteSuffix(folder, names))
export const deleteOldDatabases = (folder = 'default', names: string[] = []) =>
  ask((service) => service.deleteOldDatabases(folder, names))

async function connect<T>(database: string, work: (service: Upkeep) => Promise<T>) {
  if (!native) throw new Error(`no connection open for ${database}`)
  const connection = await upkeep(work)
  if (!connection) throw new Error('no db returned is null')
  return connection
}

/** To a file that the service has not made itself. */
export const createNCConnection = (path: string, version: number) =>
  connect(path, (service) => service.createNCConnection(path, version))
export const createConnection = (database: string, encrypted: boolean, mode: string, version: number) =>
  connect(database, (service) => service.createConnection(database, encrypted, mode, version, false))

/** There is no web store: the phone and the simulated device both keep their own files. */
const noWebStore = (unprepared: string) =>
  Promise.reject(new Error(native ? `not implemented for this platform: ${platform}` : unprepared))

export const initWebStore = () => noWebStore('no connection open')
export const saveToStore = (database: string) => noWebStore(`no connection open for ${database}`)
