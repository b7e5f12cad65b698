import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

const key = () => {
  const name = g.User.isGuestUser
    ? c.LOCAL_STORAGE_GUEST_WATCHLIST_DEFAULT_PROFILE
    : c.LOCAL_STORAGE_WATCHLIST_DEFAULT_PROFILE
  return `${name}_${g.User.userId}`
}

/** The list that a client begins with; each phone has its own. "0" when none has been chosen. */
export const readDefaultList = async () =>
  (await LocalStorageService.getItem<string | number>(key()).catch(() => null)) ?? '0'

/** "0" takes the choice back. */
export const saveDefaultList = (id: string | number) =>
  String(id) === '0' ? LocalStorageService.remove(key()) : LocalStorageService.setItem(key(), id)
