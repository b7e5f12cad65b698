import { fundHoldings } from '@/account/fund-holdings'
import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { TransactionService, type Folio } from '@/services'
import { asHeld, takesMode, unitsOf } from '@/services/figures'
import { getUserProfileData } from '@/shell/public/user/user-profile'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { HeldScheme } from '../public/scheme-order'
import { toUnitParts } from './counts'
import type { MfOrderentryComponent } from './mf-orderentry.component'

const demat = c.C_S_MF_TRANSMODE_DEMAT_VALUE
const physical = c.C_S_MF_TRANSMODE_PHYSICAL_VALUE

export const modeText = (mode: string) =>
  ({ [demat]: c.C_S_MF_TRANSMODE_DEMAT_TEXT, [physical]: c.C_S_MF_TRANSMODE_PHYSICAL_TEXT })[mode] ?? ''

/** In ten-thousandths. Unknown when one of the counts is. */
const sum = (counts: readonly (Numeric | undefined)[]) =>
  counts.reduce<number | undefined>(
    (total, units) => (total === undefined || units === undefined ? undefined : total + toUnitParts(units)),
    0,
  )

/** The ways of holding that a client may use, by `bseTransactionMode` of the profile. */
const modesOfClient = [[demat], [physical], [demat, physical]]

/**
 * How the order's units are held: the transaction mode, the folio, and what the client has there. Purchases are made in
 * demat, unless they start from a physical holding. A sale takes the mode and the folio of the holding that it sells.
 */
export class HeldUnits extends Model {
  /** The client's holdings of the scheme. */
  holdings: Loaded<HeldScheme[]>
  folios: Folio[] = []
  private pickedMode = ''
  private pickedFolio?: string = undefined

  constructor(private readonly entry: MfOrderentryComponent) {
    super()
    this.holdings = loading()
    if (entry.schemeData.portfolio?.length) this.holdings.data = entry.schemeData.portfolio
  }

  /** What the host handed in may be old, so it only stands in until the reply comes. */
  async load() {
    const { User } = g
    this.holdings = loading(this.holdings)
    // The profile says how the client may hold units. The login may have failed to load it.
    const [held] = await Promise.all([
      fundHoldings.read(),
      User.profileMFDetails ? undefined : getUserProfileData(),
    ])
    if (User !== g.User) return
    const sold = this.schemePortfolioData && this.place
    const { scheme_code: code } = this.entry.schemeData
    this.holdings = held
      ? ready(held.SchemeWiseHolding.filter(({ scheme_code }) => scheme_code === code).map(asHeld))
      : failed('Your holdings could not be loaded.', this.holdings)()
    // The holding on show may be gone, and another one in its place: what was entered was not meant for that.
    if (sold !== undefined && sold !== this.place) this.entry.clearUnits()
  }

  /** Where the units lie that a sale takes. */
  private get place() {
    return `${this.mode} ${this.folio}`
  }

  async loadFolios() {
    const { amc_code: house } = this.entry.schemeData
    this.folios = (await TransactionService.getFOLIOMaster()).filter(({ amc_code }) => amc_code === house)
  }

  private heldAs(mode: string) {
    return (this.holdings.data ?? []).filter(({ transaction_mode }) => transaction_mode === mode)
  }

  private isAllowed(mode: string) {
    const ofClient = modesOfClient[Number(g.User.profileMFDetails?.bseTransactionMode) || 0] ?? []
    return ofClient.includes(mode) && takesMode(this.entry.schemeTranMode, mode)
  }

  /** The modes that are offered. */
  get arrTranMode() {
    const { schemeData, buySideOEMode } = this.entry
    const ordered = schemeData.orderFields?.transation_mode
    const given = ordered || schemeData.transaction_mode
    const sellsPhysical = !buySideOEMode && this.heldAs(physical).length > 0
    const modes = given ? [given] : sellsPhysical ? [demat, physical] : [demat]
    const allowed = modes.filter((mode) => this.isAllowed(mode))
    // Whoever holds a fund on paper, but may not buy more of it there, can still buy it in demat.
    const isNewPurchase = buySideOEMode && !ordered
    return allowed.length || !isNewPurchase ? allowed : [demat].filter((mode) => this.isAllowed(mode))
  }

  get mode() {
    const offered = this.arrTranMode
    if (offered.includes(this.pickedMode)) return this.pickedMode
    const held = this.entry.buySideOEMode ? undefined : offered.find((mode) => this.heldAs(mode).length)
    return held ?? offered[0] ?? ''
  }

  onTranModeChange(mode: string) {
    this.pickedMode = mode
    this.entry.clearUnits()
  }

  get isPhysical() {
    return this.mode === physical
  }

  /** Those that have units of the scheme. */
  get heldFolios() {
    return this.heldAs(physical).map(({ client_account_no }) => client_account_no)
  }

  /** "" when none is chosen, and for demat, which needs none. */
  get folio() {
    if (!this.isPhysical) return ''
    const { orderFields, transaction_mode, client_account_no = '' } = this.entry.schemeData
    const given =
      orderFields?.client_account_number || (transaction_mode === physical ? client_account_no : '')
    return this.pickedFolio ?? (given || (this.heldFolios[0] ?? ''))
  }

  get folioOptions() {
    const all = this.folios.map((folio) => folio.client_account_no)
    const numbers = new Set([this.folio, ...all, ...this.heldFolios])
    numbers.delete('')
    return [{ value: '', text: 'select' }, ...[...numbers].map((value) => ({ value, text: value }))]
  }

  onFolioChange(folio: string) {
    this.pickedFolio = folio
    this.entry.clearUnits()
  }

  /** What a sale takes its units from. A demat order names no folio, so it draws on all that is held in demat. */
  private get sources() {
    const held = this.heldAs(this.mode)
    return this.isPhysical ? held.filter(({ client_account_no }) => client_account_no === this.folio) : held
  }

  /** Undefined when there is nothing to sell. */
  get schemePortfolioData(): HeldScheme | undefined {
    return this.sources[0]
  }

  /**
   * What can be sold, in ten-thousandths. A redemption that is changed has blocked its own units. Undefined when it is
   * not known; then only the gateway checks an order.
   */
  get freeUnits() {
    const { sources } = this
    if (!sources.length) return 0
    const held = sum(sources.map(unitsOf))
    const free = sum(sources.map(({ actual_order_units }) => actual_order_units))
    const { redeemOEModified, schemeData } = this.entry
    const { term_all_units: all, app_units } = schemeData.orderFields ?? {}
    const own = !redeemOEModified ? 0 : all === 1 ? held : all === undefined ? undefined : sum([app_units])
    if (held === undefined || free === undefined || own === undefined) return undefined
    return Math.min(held, Math.max(0, free + own))
  }
}
