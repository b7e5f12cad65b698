import { HttpService } from '@/core/http'
import { id, record, rows, type Read } from '@/core/kinds'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { path } from '../gateway'

/** Its other members stay as they come. */
const foundScrip = record({ MktSegId: id })
type FoundScrip = Read<typeof foundScrip>
type Reply = { status?: unknown; data?: unknown; result?: unknown }

/** The first 25 matches in the segments that the user may see, with mapped segment ids. Returns [] on failure. */
export const getScripFromLookup = (text: string) =>
  safely<FoundScrip[]>('WatchlistService', 'getScripFromLookup', [], async () => {
    const address =
      `${g.Nontransactional}${g.LocalComId}${g.versionId}` +
      path`/getScripBySymbol/${g.User.viewAllowed || -1}/0/25/true`
    const reply = await HttpService.postJson<Reply>(g.VirtualDirectory, address, { scrip_info: text })
    if (String(reply.status).toUpperCase() !== 'SUCCESS') return []
    return rows(foundScrip)(reply.data ?? reply.result).map((row) => ({
      ...row,
      MktSegId: row.MktSegId && clsTradingMethod.getMappedMarketSegmentId(row.MktSegId),
    }))
  })
