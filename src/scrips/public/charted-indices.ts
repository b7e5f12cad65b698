import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { segmentOf, type IndexMasterRow } from './index-master'

/** The indices beside the chart, which the user can change, and the place of the one on show. */
export interface IndexStrip {
  indices: IndexMasterRow[]
  lastselindex: number
}

const nse = c.C_V_MAPPED_NSE_CASH
const bse = c.C_V_MAPPED_BSE_CASH
const defaults = [
  [nse, 26000, 'NIFTY', 'Nifty 50'],
  [nse, 26009, 'BANKNIFTY', 'Nifty Bank'],
  [bse, 19000, 'SENSEX', 'SENSEX'],
  [bse, 19012, 'BANKEX', 'BANKEX'],
  [nse, 26037, 'FINNIFTY', 'Nifty Fin Service'],
] as const

const defaultStrip = (): IndexStrip => ({
  indices: defaults.map(([nMarketSegmentId, nToken, sIndex, sIndexDesc]) => ({
    nMarketSegmentId,
    nToken,
    sIndex,
    sIndexDesc,
    nIsDefaultIndex: 16,
    cIsIndex: 'Y',
  })),
  lastselindex: 0,
})

const key = () => `${g.User.userId}_${c.LOCAL_STORAGE_DEFAULT_INDICES_CHART}`

/** The user's strip, or the default one. */
export async function readIndexStrip(): Promise<IndexStrip> {
  const stored = await LocalStorageService.getItem<string>(key()).catch(() => undefined)
  try {
    const strip = JSON.parse(stored ?? 'null') as IndexStrip | null
    if (strip?.indices.length) return strip
  } catch {
    // A damaged strip counts as none.
  }
  return defaultStrip()
}

export const storeIndexStrip = (strip: IndexStrip) => LocalStorageService.setObject(key(), strip)

/** An index as the record that a chart takes. */
export function chartedIndex(row: IndexMasterRow) {
  const scrip = new clsScripDetail()
  scrip.scripDet = Object.assign(new clsScripKey(segmentOf(row), row.nToken), {
    isIndex: true,
    sIndexDesc: row.sIndexDesc,
  })
  const { sIndexDesc } = row
  return Object.assign(scrip, { symbol: sIndexDesc, sIndexDesc, Series: 'NA', isIndex: true, spotIndex: 1 })
}
