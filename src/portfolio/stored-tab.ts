import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

export type PositionsList = 'daily' | 'expiry'

const key = () => `${g.User.userId}_${c.LOCAL_STORAGE_USER_TAB_PREFERENCE_PORTFOLIO}`

/** The positions list that the user last had open. Undefined after the Holdings tab, and for an unreadable record. */
export async function readStoredTab(): Promise<PositionsList | undefined> {
  try {
    const text = await LocalStorageService.getItem<string>(key())
    const list = (JSON.parse(text ?? '{}') as { portfolio?: { Positions?: unknown } }).portfolio?.Positions
    return list === 'daily' || list === 'expiry' ? list : undefined
  } catch {
    return undefined
  }
}

export const storeTab = (list: PositionsList | undefined) =>
  LocalStorageService.setObject(key(), { portfolio: list ? { Positions: list } : { holdings: 'Holdings' } })
