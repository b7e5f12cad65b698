import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { IndexSectorRow } from '@/services/records'
import { nonTransactionService } from '@/services/reference-data'

/** An index or a sector by which a list of scrips can be narrowed. */
export type IndexSectorEntry = {
  nIndex: string
  /** 1 index, 2 sector */
  nFlag: number
  /** The mapped id. */
  nMapMarketSegmentId: number
  /** The app's own segment id. */
  nMarketSegmentId: number
  /** "NSE" or "BSE" */
  nExchange: string
  nCode: string
  /** "NSE - NIFTY 50" */
  DisplayName: string
  ProfileId: string
}

const entryOf = ({ Name, Flag, nMktSegId, Exchange, Code }: IndexSectorRow): IndexSectorEntry => ({
  nIndex: Name,
  nFlag: Flag,
  nMapMarketSegmentId: nMktSegId,
  nMarketSegmentId: clsTradingMethod.GetMarketSegmentID(nMktSegId),
  nExchange: Exchange,
  nCode: Code,
  DisplayName: `${Exchange} - ${Name}`,
  ProfileId: '900',
})

/** All indices and sectors. They are loaded once and shared by all screens. Rejects when they can't be had. */
export async function loadIndexSectors() {
  if (!g.indexSectorList.length) {
    const { status, result } = await nonTransactionService.getIndexSectorList()
    if (!status) throw new Error('The gateway refused the list of indices and sectors')
    g.indexSectorList = (result ?? []).flat().map(entryOf)
  }
  return g.indexSectorList
}
