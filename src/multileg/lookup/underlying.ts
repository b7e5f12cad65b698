import { markRaw } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService, type ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import type { ChainSource } from '@/derivatives/public/chain-input'
import { isRunning } from '@/scrips/public/scrip-names'
import { path } from '@/services/gateway'
import { feedKeyOf, underlyingOf } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** The exchanges whose contracts are listed by their underlying, with the mapped id of their derivatives segment. */
export const derivativeSegments = new Map<string, number>([
  [c.C_S_NSE_EXCHANGE_TEXT, c.C_V_MAPPED_NSE_DERIVATIVES],
  [c.C_S_BSE_EXCHANGE_TEXT, c.C_V_MAPPED_BSE_DERIVATIVES],
])

/** A symbol's shares and futures on NSE and BSE, and those of the exchange on show. */
export class Underlying extends Model {
  private shares = loading<ScripRow[]>()
  private futTotalData = loading<ScripRow[]>()

  constructor(
    readonly sEquSymbol: string,
    public selectedExchange: string,
  ) {
    super()
  }

  async getEquLookupDetails() {
    this.shares = loading()
    this.shares = await this.find('EQU')
  }

  async getFutLookupDetails() {
    this.futTotalData = loading()
    this.futTotalData = await this.find('FUT')
  }

  async retry() {
    await Promise.all([
      this.shares.state === 'failed' && this.getEquLookupDetails(),
      this.futTotalData.state === 'failed' && this.getFutLookupDetails(),
    ])
  }

  private find(sInstrumentName: string): Promise<Loaded<ScripRow[]>> {
    const sSymbol = this.sEquSymbol
    const request = { sInstrumentName, sSymbol, urlpath: path`${sInstrumentName}/null/${sSymbol}` }
    const isListed = (row: ScripRow) =>
      row.sSymbol === sSymbol && derivativeSegments.has(row.sExchange) && isRunning(row)
    return SqliteService.getScrips('getScripFromInstrumentAndExchange', request).then(
      (rows) => ready(markRaw(rows.filter((row) => isListed(row) && !row.nSpread))),
      failed('The contracts could not be loaded.'),
    )
  }

  get isLoading() {
    return this.shares.state === 'loading' || this.futTotalData.state === 'loading'
  }

  /** Why the shares or the futures are missing; undefined unless a query has failed. */
  get failure() {
    return [this.shares, this.futTotalData].find((query) => query.state === 'failed')?.reason
  }

  get exchangelist() {
    return [...new Set(this.shares.data?.map(({ sExchange }) => sExchange))]
  }

  get equDetails() {
    return this.shares.data?.find(({ sExchange }) => sExchange === this.selectedExchange)
  }

  /** Undefined until the futures have loaded. */
  get futData() {
    return this.futTotalData.data?.filter(({ sExchange }) => sExchange === this.selectedExchange)
  }

  /** An index has no share, so its futures name it. */
  private get indexFuture() {
    return this.shares.data && this.futData?.find(({ sInstrumentName }) => sInstrumentName === 'FUTIDX')
  }

  /** The feed key of the share or the index. */
  get key() {
    if (this.equDetails) return feedKeyOf(this.equDetails)
    return this.indexFuture && underlyingOf(this.indexFuture)
  }

  /** The share's record, for its holding and its events. They are the company's, so any listing will do. */
  get scrip() {
    const share = this.equDetails ?? this.shares.data?.[0]
    return share && CommonMethods.getScripObject(share).scripDetail
  }

  get chainSource(): ChainSource | undefined {
    const row = this.equDetails ?? this.indexFuture
    const token = this.equDetails?.nToken ?? this.indexFuture?.nAssetToken
    const segment = derivativeSegments.get(this.selectedExchange)
    if (!row || !token || !segment) return undefined
    return { symbol: this.sEquSymbol, segment, expiries: { token, instrumentName: row.sInstrumentName } }
  }
}
