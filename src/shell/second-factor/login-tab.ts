import { clsConstants } from '@/core/constants'
import { LocalStorageService } from '@/core/storage'

// The M-PIN screen opens on the tab that the user logged in with last. Storage failures are ignored.

export type LoginTab = 'MPIN' | 'PASSWORD'

const keyOf = (userId: string) => `${clsConstants.LOCAL_STORAGE_MPIN_TYPE}_${userId}`

export function rememberTab(userId: string, tab: LoginTab) {
  void LocalStorageService.setItem(keyOf(userId), tab).catch(() => undefined)
}

export async function lastTab(userId: string): Promise<LoginTab | undefined> {
  const tab = String(await LocalStorageService.getItem(keyOf(userId)).catch(() => '')).trim()
  return tab === 'MPIN' || tab === 'PASSWORD' ? tab : undefined
}
