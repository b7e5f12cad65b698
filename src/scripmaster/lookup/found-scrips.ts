import { markRaw } from 'vue'
import { SqliteService, type OptionExpiryRow, type Scope } from '@/core/database'
import { Model } from '@/core/screen'
import { path } from '@/services/gateway'
import { findScopes, findScrips, viewAllowed } from '../search/find-scrips'
import { HitList } from '../search/hit-list'
import { groupFutures, type FuturesGroup } from './futures-groups'
import { optionChains } from './option-chains'

/** One request for all contracts: their groups are made here. */
const mostFutures = 1000

/**
 * All that one text finds. The next text gets an object of its own, so an answer that comes late changes nothing on
 * the screen.
 */
export class FoundScrips extends Model {
  readonly all: HitList
  readonly equities: HitList
  readonly commodities: HitList
  readonly currencies: HitList
  futures?: FuturesGroup[]
  /** There are no futures at all; none that still runs is something else. */
  hasNoFutures = false
  options?: OptionExpiryRow[]
  scopes: Scope[] = []

  constructor(readonly text: string) {
    super()
    this.all = new HitList(text)
    this.equities = new HitList(text, 'EQUITIES')
    this.commodities = new HitList(text, 'COMMDTY')
    this.currencies = new HitList(text, 'CURNCY')
  }

  async loadScopes() {
    this.scopes = await findScopes(this.text, this.all.rows)
  }

  async getValuesFUT() {
    const contracts = await findScrips(this.text, { scope: 'FUT', count: mostFutures })
    this.hasNoFutures = contracts.length === 0
    this.futures = markRaw(groupFutures(contracts))
  }

  async getOptions() {
    // Who looks for "RELIANCE FUT" wants the options of RELIANCE here.
    const sSearchText = this.text.replace(' FUT', '')
    const urlpath = path`${sSearchText}/OPT/${viewAllowed()}`
    const request = { sSearchText, otherParam: 'OPT*', viewAllowed: viewAllowed(), urlpath }
    const found = await SqliteService.getScrips('getDistinctExpiry', request)
    this.options = markRaw(optionChains(found, this.text))
  }
}
