import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import type { clsScripDetail, WatchlistScripEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { lookUpScrips } from '@/services/scrips'
import { WatchlistService } from '@/services/watchlists'

type SharedEntry = WatchlistScripEntry & { nMarketSegmetId?: number | string }

/**
 * The scrips of the list that a link has brought, in its order, as far as this person may trade them; none when the
 * list is gone or empty.
 */
export async function scripsOfLink(listId: string | number) {
  const { data } = await WatchlistService.getWatchlistByWatchlistId(listId)
  const entries = (Array.isArray(data?.scrips) ? data.scrips : []) as SharedEntry[]
  const turn = settings.newestScripFirst ? -1 : 1
  const rows = entries
    .filter((entry) => !SqliteService.isDeleted(entry))
    .sort((a, b) => turn * (Number(a.nSequenceNo) - Number(b.nSequenceNo)))
    .map(({ nMarketSegmetId, nMarketSegmentId, nToken }) => ({
      nMarketSegmentId: nMarketSegmetId ?? nMarketSegmentId,
      nToken,
    }))
  const all = await lookUpScrips(rows)
  return { all, allowed: all.filter(isAllowed) }
}

const isAllowed = ({ scripDet }: clsScripDetail) =>
  g.User.isGuestUser
    ? settings.guestSegments.includes(String(scripDet.MktSegId))
    : CommonMethods.isLoginAllowed(scripDet.MktSegId)
