import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { openQuote } from '@/scripinfo/public/open-quote'
import { leaveCollection } from '@/scripmaster/public/scrip-collection'
import { searchTextOf } from '@/scrips/public/scrip-names'
import { feedKeyOf } from '@/services/scrips'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
import { chainOfSymbol } from '../chain/chain-sources'
import { optionChainScreen } from '../derivatives.routes'

/** The option chain of an underlying that was found in the search, where contracts can be added to a watchlist. */
export class OptionChainPage extends Screen {
  private readonly param = optionChainScreen.take()
  readonly underlying = this.param?.selectContractForOption
  readonly source = this.param && chainOfSymbol(this.param)
  /** The watchlist that is being filled. */
  readonly basket = this.param?.basket
  /** The contract that the panel adds to a watchlist of the user's choice. */
  selecteScripAddToWatchlist?: ScripToAdd

  onCreate() {
    AnalyticsService.setVisitedScreen('OPTION CHAIN', 'OPTION_CHAIN')
  }

  /** For the arrow. The back key leaves without a question, as in the search. */
  hideOptionChain() {
    return leaveCollection(this, this.basket)
  }

  addToGlobalWatchList(row: ScripRow) {
    if (this.basket) return this.basket.add(row)
    this.selecteScripAddToWatchlist = { Scrip: feedKeyOf(row), searchText: searchTextOf(row) }
  }

  closeWatchList() {
    this.selecteScripAddToWatchlist = undefined
  }

  scripInfo(row: ScripRow) {
    openQuote(CommonMethods.getScripObject(row).scripDetail)
  }
}
