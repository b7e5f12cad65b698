/*
 * Keeps the futures of the page's index and gives their live prices. show() reads the list again
 * when what it holds will not do, then asks the page's shared quotes for those rows, and tickOf()
 * reads from the same quotes. Both build the key with feedKeyOf, so a row is looked up under the
 * key it was asked for.
 */
import { clsConstants as c } from '@/core/constants'
import { SqliteService, type ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { isRunning } from '@/scrips/public/scrip-names'
import { path } from '@/services/gateway'
import { feedKeyOf } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { IndexviewdetailsPage } from './indexviewdetails.page'

/** The futures on the index, without calendar spreads. */
export class IndexFutures extends Model {
  /** The rows stay as the scrip master gives them, with the mapped segment id. */
  futData: Loaded<ScripRow[]> = loading()

  constructor(private readonly page: IndexviewdetailsPage) {
    super()
  }

  async show() {
    const { state, data } = this.futData
    // An empty list is not kept: it is read again on the next visit, as is a failed one or one
    // with a future that isRunning no longer accepts.
    if (state !== 'ready' || !data.length || !data.every(isRunning)) {
      this.futData = loading()
      this.futData = await this.getFutData().then(ready, failed('Futures could not be loaded.'))
    }
    // The user may have moved to another tab during the read, and these rows then need no prices.
    // After a failure the list asked for is empty.
    if (this.page.indicedetails === 'Futures')
      this.page.quotes.want('touchline', (this.futData.data ?? []).map(feedKeyOf))
  }

  private async getFutData() {
    const mayView = clsTradingMethod
      .getAllowedSegmentList(g.User.viewAllowed)
      .includes(String(c.C_V_NSE_DERIVATIVES))
    // A missing right gives an empty list, which show() stores as ready and not as a failure.
    if (!mayView) return []
    const { nToken, Exchange } = this.page.idexDetails
    const sInstrumentName = 'FUTIDX'
    const rows = await SqliteService.getScrips('getScripbyAssetToken', {
      nAssetToken: nToken,
      sInstrumentName,
      urlpath: path`${nToken}/${sInstrumentName}`,
    })
    // On another exchange the same token may stand for another index.
    const isOfIndex = (row: ScripRow) =>
      clsTradingMethod.getExchangeName(feedKeyOf(row).MktSegId) === Exchange
    return rows.filter((row) => Number(row.nSpread) !== 1 && isRunning(row) && isOfIndex(row))
  }

  tickOf(future: ScripRow) {
    return this.page.quotes.tick(feedKeyOf(future))
  }
}
