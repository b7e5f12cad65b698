import { LocalStorageService } from '@/core/storage'

/** Up to which change each kind of row has reached the phone. 0: the next sync asks for every row. */
export const syncedAt = { appInfoAt: 0, msgInfoAt: 0, watchlistGlobalAt: 0, watchlistAt: 0, userPrefAt: 0 }
export type SyncTime = keyof typeof syncedAt

/** Screens write 0 into the storage alone, so the stored value always counts. */
export async function readSyncTime(kind: SyncTime) {
  return (syncedAt[kind] = Number(await LocalStorageService.getItem(kind)) || 0)
}

export async function storeSyncTime(kind: SyncTime, time: number) {
  syncedAt[kind] = time
  await LocalStorageService.setItem(kind, time)
}

/** Makes the next sync of every kind a full one. */
export async function flushTimestamp() {
  const kinds = Object.keys(syncedAt) as SyncTime[]
  await Promise.all(kinds.map((kind) => storeSyncTime(kind, 0)))
}
