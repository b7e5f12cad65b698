import { markRaw } from 'vue'
import { SqliteService, type OptionExpiryRow, type Scope } from '@/core/database'
import { Model } from '@/core/screen'
import { path } from '@/services/gateway'
import { findScopes, findScrips, viewAllowed } from '../search/find-scrips'
import { HitList } from '../search/hit-list'
import { FoundSchemes } from './found-schemes'
import { groupFutures, type FuturesGroup } from './futures-groups'
import { optionChains } from './option-chains'
import type { Segment } from './segments'

/** One request for all contracts: their groups are made here. */
const mostFutures = 1000

/**
 * All that one text finds, tab by tab. The next text gets an object of its own, so an answer that comes late changes
 * nothing on the screen.
 */
export class FoundScrips extends Model {
  /** The tabs that are plain lists. */
  readonly lists: Partial<Record<Segment, HitList>> & { ALL: HitList }
  lookupFutData?: FuturesGroup[]
  optionExpiryData?: OptionExpiryRow[]
  schemes: FoundSchemes
  private scopes?: Scope[]

  constructor(private readonly text: string) {
    super()
    this.schemes = new FoundSchemes(text)
    this.lists = {
      ALL: new HitList(text),
      EQUITIES: new HitList(text, { scope: 'EQUITIES' }),
      COMMODITY: new HitList(text, { scope: 'COMMDTY' }),
      CURRENCY: new HitList(text, { scope: 'CURNCY' }),
    }
  }

  /** What a tab has found stays; only the funds are looked for each time. */
  async load(tab: Segment) {
    if (tab === 'MUTUALFUND') await (this.schemes = new FoundSchemes(this.text)).load()
    else if (tab === 'FUTSTK' && !this.lookupFutData?.length) await this.getValuesFUT()
    else if (tab === 'OPTSTK' && !this.optionExpiryData?.length) await this.getOptions()
    else await this.lists[tab]?.load()
  }

  hasNothing(tab: Segment) {
    if (tab === 'FUTSTK') return this.lookupFutData?.length === 0
    if (tab === 'OPTSTK') return this.optionExpiryData?.length === 0
    return (this.lists[tab] ?? this.schemes).isEmpty
  }

  /** The parts of the market in which there are hits. */
  async findScopes() {
    const all = this.lists.ALL
    if (!all.isLoaded) await all.load()
    return all.isEmpty ? [] : (this.scopes ??= await findScopes(this.text, all.rows))
  }

  private async getValuesFUT() {
    const contracts = await findScrips(this.text, { scope: 'FUT', count: mostFutures })
    this.lookupFutData = markRaw(groupFutures(contracts))
  }

  private async getOptions() {
    // Who looks for "RELIANCE FUT" wants the options of RELIANCE here.
    const sSearchText = this.text.replace(/ FUT\b/, '')
    const urlpath = path`${sSearchText}/OPT/${viewAllowed()}`
    const request = { sSearchText, otherParam: 'OPT*', viewAllowed: viewAllowed(), urlpath }
    const found = await SqliteService.getScrips('getDistinctExpiry', request)
    this.optionExpiryData = markRaw(optionChains(found, this.text))
  }
}
