import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { MFWatchlistProfile } from '@/services'

type Id = MFWatchlistProfile['profile_id']

const key = () => `${clsConstants.LOCAL_STORAGE_WATCHLIST_MF_DEFAULT_PROFILE}_${g.User.userId}`

/** The list of funds that a client begins with; each phone has its own. */
export const readDefaultFundList = () => LocalStorageService.getItem<Id>(key()).catch(() => null)

export const saveDefaultFundList = (id: Id | null) =>
  id === null ? LocalStorageService.remove(key()) : LocalStorageService.setItem(key(), id)
