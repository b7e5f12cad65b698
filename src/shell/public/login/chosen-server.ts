import { LocalStorageService } from '@/core/storage'
import type { ChosenServer } from '../../start/first-route'

/** Stores the server of a test build and starts the app with it. Later starts use it without asking. */
export async function startWithServer(server: ChosenServer) {
  await LocalStorageService.setItem('IS_UAT_SET', server)
  const { openStart } = await import('../../start/first-route')
  await openStart(true)
}
