import { clsConstants as c } from '@/core/constants'
import type { Dictionary } from '@/core/dictionary'
import { g } from '@/core/state'
import { segmentOfId } from '@/market/segments/segments'
import { dictionaryOf } from './dictionary-of'
import type { RuleSet } from './exchanges'
import { changed, type Flags } from './field-flags'
import { fieldsOfInstrument, initialFields } from './fields-by-instrument'
import { fieldsOfOrderType, fieldsOfValidity } from './fields-by-order'
import { decimalLocators, segmentsByInstrument, tradedSegments } from './instruments'
import { protectionOf, type Price } from './market-protection'
import { MarketSessions, type clsAuctionSessionStatus } from './market-sessions'
import { errorsIn, type ScripSelection } from './scrip-selection'

/**
 * One exchange under its rules. It keeps the flags of the ticket's fields between calls: `enableDisable` sets them all,
 * and every other rule changes only the flags that it names.
 */
export class clsExchange {
  readonly arrInst: readonly string[]
  /** The segment id by instrument; the decimal locator and the mapped id by segment id. */
  readonly dcMarketSegementId: Dictionary<number>
  readonly dcDecimalLoc: Dictionary<number>
  readonly dcMapMarketSegementId: Dictionary<number>
  private initial: Flags
  private flags: Flags
  private sessions: MarketSessions
  // What the forms that name a contract by its parts offer.
  arrScripMaster: string[] = []
  arrSeries: string[] = []
  arrExpiryDate: string[] = []
  arrStrikePrice: string[] = []
  arrOptionType: string[] = []

  constructor(readonly rules: RuleSet) {
    const listed = segmentsByInstrument(rules)
    this.arrInst = listed.map(([instrument]) => instrument)
    this.dcMarketSegementId = dictionaryOf(listed)
    this.dcDecimalLoc = dictionaryOf(decimalLocators(rules))
    this.dcMapMarketSegementId = dictionaryOf(listed.map(([, id]) => [id, segmentOfId(id)?.mappedId ?? -1]))
    this.flags = this.initial = initialFields(rules)
    this.sessions = new MarketSessions(rules)
  }

  /** Each caller gets its own copy. */
  get dcEnableDisableFields() {
    return dictionaryOf(Object.entries(this.flags).map(([field, on]) => [field, on!]))
  }

  /** Resets all flags, so that nothing is left of the previous instrument. */
  enableDisable(instrument: string) {
    this.flags = changed(this.initial, fieldsOfInstrument(this.rules, instrument))
    return this.dcEnableDisableFields
  }

  getDetailsForOrderType(orderType: string, instrument: string) {
    this.flags = changed(this.flags, fieldsOfOrderType(this.rules, orderType, instrument))
    return this.dcEnableDisableFields
  }

  getDetailsForValidity(validity: string, instrument: string, orderType: string) {
    this.flags = changed(this.flags, fieldsOfValidity(this.rules, validity, instrument, orderType))
    return this.dcEnableDisableFields
  }

  /** Returns the flags, the percentage for the disclaimer and the field's default. The two percentages are equal. */
  getDetailsForMktProtPerc(
    mappedSegment: number | string,
    price: Price,
    _segment: number | string,
    secondPrice: Price,
    product: string,
  ): [fields: Dictionary<boolean>, percentage: number | '', standard: number | ''] {
    const order = { segment: mappedSegment, price, secondPrice, product }
    const { applies, percentage } = protectionOf(this.rules, order)
    this.flags = changed(this.flags, { hasProdPer: applies })
    return [this.dcEnableDisableFields, percentage, percentage]
  }

  /** How many days an order with this validity may stay. */
  getDayValueForValidity(validity: string) {
    return validity === c.C_S_VALUE_GTD ? g.User.GTDDays : 0
  }

  validateScripDetails(selection: ScripSelection) {
    return errorsIn(this.rules, selection)
  }

  /** Records the state of one session from a market status message. */
  populateMarketStatus(segment: string, session: string, state: string, sessionNumber: string) {
    this.sessions.tell(segment, session, state, sessionNumber)
  }

  getStatus(segment: number) {
    return tradedSegments(this.rules).includes(segment) ? this.sessions.statusOf(segment) : ''
  }

  getAuctionStatusData() {
    return [...this.sessions.auctions]
  }

  replaceAuctionStatus(rows: clsAuctionSessionStatus[]) {
    this.sessions.replaceAuctions(rows)
  }

  getSPOSStatus() {
    return this.sessions.specialPreOpen
  }
}
