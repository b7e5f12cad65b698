import { markRaw } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService, type ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import type { ChainSource } from '@/derivatives/public/chain-input'
import { path } from '@/services/gateway'
import { feedKeyOf, underlyingOf } from '@/services/scrips'

/** The exchanges whose contracts are listed by their underlying, with the mapped id of their derivatives segment. */
export const derivativeSegments = new Map<string, number>([
  [c.C_S_NSE_EXCHANGE_TEXT, c.C_V_MAPPED_NSE_DERIVATIVES],
  [c.C_S_BSE_EXCHANGE_TEXT, c.C_V_MAPPED_BSE_DERIVATIVES],
])

/** A symbol's shares and futures on NSE and BSE, and those of the exchange on show. */
export class Underlying extends Model {
  /** Both are undefined while they load. */
  private shares?: ScripRow[]
  private futTotalData?: ScripRow[]

  constructor(
    readonly sEquSymbol: string,
    public selectedExchange: string,
  ) {
    super()
  }

  async getEquLookupDetails() {
    this.shares = undefined
    this.shares = await this.find('EQU')
  }

  async getFutLookupDetails() {
    this.futTotalData = undefined
    this.futTotalData = await this.find('FUT')
  }

  /** Repeats the queries that brought nothing, which may be because they failed. */
  async loadMissing() {
    await Promise.all([
      this.shares?.length === 0 && this.getEquLookupDetails(),
      this.futTotalData?.length === 0 && this.getFutLookupDetails(),
    ])
  }

  private async find(sInstrumentName: string) {
    const sSymbol = this.sEquSymbol
    const request = { sInstrumentName, sSymbol, urlpath: path`${sInstrumentName}/null/${sSymbol}` }
    const rows = await SqliteService.getScrips('getScripFromInstrumentAndExchange', request).catch(() => [])
    const isListed = (row: ScripRow) => row.sSymbol === sSymbol && derivativeSegments.has(row.sExchange)
    return markRaw(rows.filter((row) => isListed(row) && !row.nSpread))
  }

  get isLoading() {
    return !this.shares || !this.futTotalData
  }

  get exchangelist() {
    return [...new Set(this.shares?.map(({ sExchange }) => sExchange))]
  }

  get equDetails() {
    return this.shares?.find(({ sExchange }) => sExchange === this.selectedExchange)
  }

  /** Undefined while the futures load. */
  get futData() {
    return this.futTotalData?.filter(({ sExchange }) => sExchange === this.selectedExchange)
  }

  /** An index has no share, so its futures name it. */
  private get indexFuture() {
    return this.shares && this.futData?.find(({ sInstrumentName }) => sInstrumentName === 'FUTIDX')
  }

  /** The feed key of the share or the index. */
  get key() {
    if (this.equDetails) return feedKeyOf(this.equDetails)
    return this.indexFuture && underlyingOf(this.indexFuture)
  }

  /** The share's record, for its holding and its events. They are the company's, so any listing will do. */
  get scrip() {
    const share = this.equDetails ?? this.shares?.[0]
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
