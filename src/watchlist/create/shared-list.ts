import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { lookUpScrips } from '@/services/scrips'
import { WatchlistService } from '@/services/watchlists'

/**
 * The scrips of the list that a link has brought, in its order, as far as this person may trade them; none when the
 * list is gone or empty.
 */
export async function scripsOfLink(listId: string | number) {
  const { data } = await WatchlistService.getWatchlistByWatchlistId(listId)
  const turn = settings.newestScripFirst ? -1 : 1
  const rows = (data?.scrips ?? [])
    .filter((entry) => !SqliteService.isDeleted(entry))
    .sort((a, b) => turn * (Number(a.nSequenceNo) - Number(b.nSequenceNo)))
  const all = await lookUpScrips(rows)
  return { all, allowed: all.filter(isAllowed) }
}

const isAllowed = ({ scripDet }: clsScripDetail) =>
  g.User.isGuestUser
    ? settings.guestSegments.includes(String(scripDet.MktSegId))
    : CommonMethods.isLoginAllowed(scripDet.MktSegId)
