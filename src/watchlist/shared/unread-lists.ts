import { g } from '@/core/state'

export const unreadable = 'Your watchlists could not be loaded.'

/** Until the gateway has told the lists, that the phone has none does not mean that there are none. */
export const areUnread = (lists: readonly unknown[]) =>
  !lists.length && g.watchlistSyncFailed && !g.User.isGuestUser
