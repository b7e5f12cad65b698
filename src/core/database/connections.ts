import { sqlite, type Database } from '@/platform/database/sqlite'
import { phoneKind, type PhoneKind } from '@/platform/runtime'

/** The mirror of what the gateway keeps, and the instruments of all exchanges. */
export const dbName = 'Zolt2DB.db'
export const scripDB = 'SM.db'

/** False until `initializePlugin` has run; rows are written only after that. */
export let native = false
export let platform: PhoneKind | 'web' = 'web'

export async function initializePlugin() {
  platform = phoneKind
  native = true
}

/** The one connection to that database, opened on first use; null when it can't be opened. */
export async function getDBInstance(name = dbName): Promise<Database | null> {
  try {
    return await sqlite.open(name)
  } catch (error) {
    console.error('Error: getDBInstance() >', error)
    return null
  }
}

export async function openDatabase(name = dbName) {
  const database = await getDBInstance(name)
  if (!database) throw new Error(`no connection open for ${name}`)
  return database
}

export async function isDatabase(name: string) {
  return { result: await sqlite.exists(name).catch(() => false) }
}
