import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'

/** An index as the gateway lists it. */
export type IndexMasterRow = {
  /** The mapped id. */
  nMarketSegmentId: number | string
  nToken: number | string
  sIndex: string
  sIndexDesc: string
  nIsDefaultIndex: number | string
  cIsIndex: string
}
interface Master {
  status: unknown
  result?: IndexMasterRow[]
}

/** The app's own segment id of an index. */
export const segmentOf = ({ nMarketSegmentId }: IndexMasterRow) =>
  clsTradingMethod.GetMarketSegmentID(Number(nMarketSegmentId))

/** The indices that the user may see. They are shared by all screens and stored on the device for the day. */
export async function loadIndexMaster(): Promise<IndexMasterRow[]> {
  if (!g.lstAllIndicesList.length) {
    const { User } = g
    const rows = (await rowsOfToday()) ?? (await getIndexDetails())
    if (User === g.User && !g.lstAllIndicesList.length)
      g.lstAllIndicesList = rows.filter((row) => CommonMethods.isMktDataAllowed(segmentOf(row)))
  }
  const rows = g.lstAllIndicesList as IndexMasterRow[]
  const exchanges = rows.map((row) => clsTradingMethod.getExchangeName(segmentOf(row)))
  g.lstIndicesExchange = [...new Set([...g.lstIndicesExchange, ...exchanges])].filter(Boolean)
  return rows
}

const storageKey = () => `${g.User.userId}_${c.LOCAL_STORAGE_DOMESTIC_INDICES}`

/** The stored rows are valid only while the user's allowed segments are the same as when they were stored. */
async function rowsOfToday() {
  const text = await LocalStorageService.getItem<string>(storageKey())
  const stored = JSON.parse(text || '{}') as Master & { allowedSegment?: unknown }
  return stored.allowedSegment === g.User.viewAllowed ? stored.result : undefined
}

/** Every index that the gateway knows. */
export async function getIndexDetails() {
  const path = `${g.Nontransactional}${g.LocalComId}${g.versionId}/getIndexDetails`
  const reply = await HttpService.getJson<Master>(g.VirtualDirectory, path)
  // An empty list would be stored for the day.
  if (!reply.status || !reply.result?.length) return []
  await LocalStorageService.setObject(storageKey(), { ...reply, allowedSegment: g.User.viewAllowed })
  return reply.result
}
