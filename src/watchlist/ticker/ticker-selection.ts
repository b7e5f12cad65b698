import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { IndexRef } from '@/indices/public/open-index'
import { segmentOf, type IndexMasterRow } from '@/scrips/public/index-master'

/** One index of the ticker. */
export type TickerEntry = IndexRef

const places = 2
const storageKey = () => `${g.User.userId}_${c.LOCAL_STORAGE_INDICES_TICKER}`

/** The indices that the user has chosen, else the defaults for the user's exchanges. */
export async function tickerSelection(master: readonly IndexMasterRow[]): Promise<TickerEntry[]> {
  const stored = await LocalStorageService.getItem<string>(storageKey())
  if (stored) return (JSON.parse(stored) as TickerEntry[] | null) ?? []
  return defaultSelection(master.map(asEntry))
}

export const storeTickerSelection = (entries: readonly TickerEntry[]) =>
  LocalStorageService.setObject(storageKey(), entries)

export const asEntry = (row: IndexMasterRow): TickerEntry => ({
  nToken: row.nToken,
  nMarketSegmentId: segmentOf(row),
  sIndexDesc: row.sIndexDesc,
})

/** The main index of NSE and of BSE; two indices of one exchange if only that one is allowed. */
export function defaultSelection(all: readonly TickerEntry[]) {
  const find = (segment: number, token: string) =>
    all.filter((entry) => entry.nMarketSegmentId === segment && String(entry.nToken) === token)
  const [nse, bse] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH].map(CommonMethods.isMktDataAllowed)
  const leading = [
    ...(nse ? find(c.C_V_NSE_CASH, '26000') : []),
    ...(bse ? find(c.C_V_BSE_CASH, '19000') : nse ? find(c.C_V_NSE_CASH, '26009') : []),
  ]
  const others = all.filter((entry) => !leading.some(({ nToken }) => nToken === entry.nToken))
  return [...leading, ...others].slice(0, places)
}
