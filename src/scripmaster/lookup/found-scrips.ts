import { markRaw } from 'vue'
import { SqliteService, type OptionExpiryRow, type Scope, type ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import type { MFSchemeRow } from '@/services'
import { path } from '@/services/gateway'
import { paged, type Paged } from '@/ui/components'
import { findScopes, findScrips, indexText, viewAllowed } from '../public/find-scrips'
import { hitList } from '../public/hit-list'
import { foundSchemes } from './found-schemes'
import { groupFutures, type FuturesGroup } from './futures-groups'
import { optionChains } from './option-chains'
import type { Segment } from './segments'

/** All contracts come in one request, because they are grouped here. */
const mostFutures = 1000

const futuresOf = (text: string) =>
  paged<FuturesGroup>({
    id: ({ id }) => id,
    async read() {
      const contracts = await findScrips(text, { scope: 'FUT', count: mostFutures })
      return { rows: groupFutures(contracts).map(markRaw), isLast: true }
    },
  })

const optionsOf = (text: string) =>
  paged<OptionExpiryRow>({
    id: ({ sExchange, sSymbol }) => `${sExchange} ${sSymbol}`,
    async read() {
      // A search for "RELIANCE FUT" or "RELIANCE OPT" shows the options of RELIANCE on this tab.
      const sSearchText = (await indexText(text))?.replace(/ (FUT|OPT)\b/, '')
      if (!sSearchText) return { rows: [], isLast: true }
      const urlpath = path`${sSearchText}/OPT/${viewAllowed()}`
      const request = { sSearchText, otherParam: 'OPT*', viewAllowed: viewAllowed(), urlpath }
      const found = await SqliteService.getScrips('getDistinctExpiry', request)
      return { rows: optionChains(found, text).map(markRaw), isLast: true }
    },
  })

/** The results of one search text, tab by tab. Each text gets a new object, so a late reply never reaches the screen. */
export class FoundScrips extends Model {
  /** The tabs that are plain lists. */
  readonly lists: Partial<Record<Segment, Paged<ScripRow>>> & { ALL: Paged<ScripRow> }
  readonly lookupFutData: Paged<FuturesGroup>
  readonly optionExpiryData: Paged<OptionExpiryRow>
  readonly schemes: Paged<MFSchemeRow>
  private scopes?: Scope[]

  constructor(private readonly text: string) {
    super()
    this.lookupFutData = futuresOf(text)
    this.optionExpiryData = optionsOf(text)
    this.schemes = foundSchemes(text)
    this.lists = {
      ALL: hitList(text),
      EQUITIES: hitList(text, { scope: 'EQUITIES' }),
      COMMODITY: hitList(text, { scope: 'COMMDTY' }),
      CURRENCY: hitList(text, { scope: 'CURNCY' }),
    }
  }

  of(tab: Segment) {
    if (tab === 'FUTSTK') return this.lookupFutData
    if (tab === 'OPTSTK') return this.optionExpiryData
    return this.lists[tab] ?? this.schemes
  }

  /** A tab keeps its rows. The funds tab and a tab without matches are searched again each time. */
  async load(tab: Segment) {
    const list = this.of(tab)
    const startsAgain = list.isEmpty || (tab === 'MUTUALFUND' && !list.failed)
    await (startsAgain ? list.reset() : list.load())
  }

  /** The parts of the market that have matches. */
  async findScopes() {
    const all = this.lists.ALL
    if (!all.isLoaded && !all.failed) await all.load()
    return all.shown.length ? (this.scopes ??= await findScopes(this.text, all.rows)) : []
  }
}
