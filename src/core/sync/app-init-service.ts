import { initAppsyncFromSqlite } from './mirror-load'
import { initializeAppsync } from './tenant-sync'

/** Runs the tenant sync. Resolves with true even if it failed. */
export async function initializeApp() {
  await initializeAppsync()
  return true
}

/** True when the phone held a configuration with which the app can start. */
export async function initializeAppUsingSqlite() {
  try {
    return await initAppsyncFromSqlite()
  } catch (error) {
    console.error('Error in init call : ', error)
    return false
  }
}
