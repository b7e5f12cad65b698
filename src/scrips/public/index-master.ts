import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import { id, record, rows, text, token, type Read } from '@/core/kinds'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'

/** An index as the gateway lists it. */
const indexMasterRow = record({
  /** The mapped id. */
  nMarketSegmentId: id,
  nToken: token,
  sIndex: text,
  sIndexDesc: text,
  nIsDefaultIndex: token,
  cIsIndex: text,
})
export type IndexMasterRow = Read<typeof indexMasterRow>

interface Master {
  status: unknown
  result?: unknown
}

/** What names no index can't be shown or quoted. */
const indicesIn = ({ result }: Master) => rows(indexMasterRow)(result).filter(({ nToken }) => nToken !== '')

/** The app's own segment id of an index. */
export const segmentOf = ({ nMarketSegmentId }: IndexMasterRow) =>
  clsTradingMethod.GetMarketSegmentID(nMarketSegmentId)

/** The indices that the user may see. They are shared by all screens and stored on the device for the day. */
export async function loadIndexMaster(): Promise<IndexMasterRow[]> {
  if (!g.lstAllIndicesList.length) {
    const { User } = g
    const indices = (await rowsOfToday()) ?? (await getIndexDetails())
    if (User === g.User && !g.lstAllIndicesList.length)
      g.lstAllIndicesList = indices.filter((row) => CommonMethods.isMktDataAllowed(segmentOf(row)))
  }
  const indices = g.lstAllIndicesList
  const exchanges = indices.map((row) => clsTradingMethod.getExchangeName(segmentOf(row)))
  g.lstIndicesExchange = [...new Set([...g.lstIndicesExchange, ...exchanges])].filter(Boolean)
  return indices
}

const storageKey = () => `${g.User.userId}_${c.LOCAL_STORAGE_DOMESTIC_INDICES}`

/** The stored rows are valid only while the user's allowed segments are the same as when they were stored. */
async function rowsOfToday() {
  const kept = await LocalStorageService.getItem<string>(storageKey())
  const stored = JSON.parse(kept || '{}') as Master & { allowedSegment?: unknown }
  return stored.allowedSegment === g.User.viewAllowed && stored.result ? indicesIn(stored) : undefined
}

/** Every index that the gateway knows. */
export async function getIndexDetails() {
  const path = `${g.Nontransactional}${g.LocalComId}${g.versionId}/getIndexDetails`
  const reply = await HttpService.getJson<Master>(g.VirtualDirectory, path)
  const indices = reply.status ? indicesIn(reply) : []
  // An empty list would be stored for the day.
  if (indices.length)
    await LocalStorageService.setObject(storageKey(), { ...reply, allowedSegment: g.User.viewAllowed })
  return indices
}
