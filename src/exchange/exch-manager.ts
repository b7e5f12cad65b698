import { markRaw } from 'vue'
import { clsConstants as c, type OrderType, type Product, type Validity } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import * as disclosed from './disclosed-quantity'
import { clsExchange } from './exchange'
import { exchangeNamed, exchanges, type RuleSet } from './exchanges'
import { tradedInstruments } from './instruments'
import * as prices from './market-prices'
import type { Price } from './market-protection'
import { sessionsIn, type clsAuctionSessionStatus } from './market-sessions'
import { getMktStatusColor, getMktStatusDesc } from './market-status'
import { orderTypesOf, populateValidityForSpread, validitiesOf } from './offered-orders'
import { getExchangeIdforWebAdmin, grantedProducts } from './offered-products'
import * as codes from './order-codes'
import { fillParticipantId, setPreferences } from './order-defaults'
import * as permissions from './permissions'
import * as quantities from './quantities-and-prices'
import type { ScripSelection } from './scrip-selection'
import { ScripStore } from './scrip-store'
import { getMarketSegmentIdForIndex, getSecurityInfo, isSpotSegment } from './securities'

type SegmentId = number | string

const [NSE, BSE, MSX] = [c.C_S_NSE_EXCHANGE_TEXT, c.C_S_BSE_EXCHANGE_TEXT, c.C_S_MSX_EXCHANGE_TEXT]
const [MCX, NCDEX, NSEL] = [c.C_S_MCX_EXCHANGE_TEXT, c.C_S_NCDEX_EXCHANGE_TEXT, c.C_S_NSEL_EXCHANGE_TEXT]

/** The exchanges that some screens let a person choose from. */
const onPage = new Map<number, string[]>([
  [c.C_V_INDEXWATCH_PAGE, [NSE, BSE, MCX, NCDEX, MSX]],
  [c.C_V_AUCTIONSTATUS_PAGE, [NSE, MCX, NSEL]],
  [c.C_V_STOCKVIEW_PAGENO, [NSE, BSE, MSX]],
])
const withSecurityInfo: string[] = [NSE, BSE, MSX, c.C_S_OTSTXT_EXCHANGE_TEXT]
/** Where an exchange for shares has its contracts; the others have nothing else. */
const contractsOf = new Map<string, number>([
  [NSE, c.C_V_NSE_DERIVATIVES],
  [BSE, c.C_V_BSE_DERIVATIVES],
  [MSX, c.C_V_MSX_DERIVATIVES],
])

/**
 * What the person who uses the app may see, trade and choose. It is made anew at every login, once the masks and
 * products of the login are in `g.User`; ask `g.ExchManager` each time and keep no reference.
 */
export class clsExchManager extends ScripStore {
  /** "ON" or "OFF" by segment id: where orders can be placed, prices seen, and cover orders placed. */
  loginAllowed = new Dictionary<string>()
  exchangeAllowed = new Dictionary<string>()
  marginPlusAllowed = new Dictionary<string>()
  /** "ON" by mapped id: the segments whose prices can be seen, with the markets beneath them. */
  allowedSegments = new Dictionary<string>()
  /** Names of these segments, by mapped id and by id. */
  exchangeAllowedWithNames = new Dictionary<string>()
  normalexchangeAllowedWithNames = new Dictionary<string>()
  /** "Exchange" for orders and "LOOKUP" for prices, and of both the exchanges for derivatives. */
  exchangeMaster = new Dictionary<string[]>()
  /** The exchanges that tell about their securities, and about their contracts. */
  arrExchSecInfo: string[] = []
  arrExchContInfo: string[] = []
  /** "DELIVERY$INTRADAY" by segment id. */
  dcProductType = new Dictionary<string>()
  readonly exchInLOT = quantities.segmentsInLots
  private objects = new Map<RuleSet, clsExchange>()

  /** Whoever makes one hands over the HTTP service; so far nothing here asks the server. */
  constructor(_http?: unknown, _unused?: null) {
    super()
    // Questions change what the exchanges remember. Were that reactive, a view that asks one would never come to rest.
    markRaw(this)
    this.fn_FillMasters()
  }

  fn_FillMasters() {
    safely('clsExchManager', 'fn_FillMasters', undefined, () => {
      this.fillLoginAllowed()
      if (permissions.allowsAnything(g.User.marginPlusAllowedVal))
        this.marginPlusAllowed = permissions.switchesOf(g.User.marginPlusAllowedVal)
      if (!this.loginAllowed.Count()) return
      this.fillExchangeMaster()
      this.createExchangeObjects()
      this.dcProductType = safely('clsExchManager', 'FillProductMaster', this.dcProductType, grantedProducts)
    })
  }

  fillLoginAllowed() {
    const { loginAllowed, viewAllowed } = g.User
    if (permissions.allowsAnything(loginAllowed)) this.loginAllowed = permissions.switchesOf(loginAllowed)
    if (permissions.allowsAnything(viewAllowed)) this.exchangeAllowed = permissions.switchesOf(viewAllowed)
  }

  fillExchangeMaster() {
    const tradable = permissions.segmentsIn(g.User.loginAllowed)
    const visible = permissions.segmentsOn(this.exchangeAllowed)
    const lookup = permissions.visibleExchanges(visible)
    this.exchangeMaster = new Dictionary()
    this.exchangeMaster.Add('Exchange', permissions.tradingExchanges(tradable))
    this.exchangeMaster.Add(c.OE_PANELTYPE_DERV, permissions.derivativeExchanges(tradable))
    this.exchangeMaster.Add('LOOKUP', lookup)
    this.exchangeMaster.Add(c.LOOKUP_DERV, permissions.visibleDerivativeExchanges(visible))
    this.allowedSegments = permissions.visibleMarkets(visible)
    this.exchangeAllowedWithNames = permissions.namesByMappedId(visible)
    this.normalexchangeAllowedWithNames = permissions.namesById(visible)
    this.arrExchSecInfo = withSecurityInfo.filter((exchange) => lookup.includes(exchange))
    this.arrExchContInfo = lookup.filter((exchange) => {
      const contracts = contractsOf.get(exchange)
      return contracts === undefined || visible.includes(contracts)
    })
  }

  createExchangeObjects() {
    for (const { text, rules } of exchanges)
      if (rules && this.arrExch.includes(text)) this.objects.set(rules, new clsExchange(rules))
  }

  /** The exchanges whose prices can be seen. */
  get arrExch() {
    return this.exchangeMaster.getItem('LOOKUP') ?? []
  }

  /** The exchange with this text ("NSE") or with this segment ("NSE_FO"); nothing when its prices can't be seen. */
  getCurrentExchange(name: string) {
    const rules = exchangeNamed(name)?.rules
    return rules && this.objects.get(rules)
  }

  // What a ticket offers. An exchange without rules offers nothing.

  populateInstrument(exchange: string, page: number): string[] {
    const rules = exchangeNamed(exchange)?.rules
    if (page === c.C_V_ORDERENTRY_PAGE) return rules ? tradedInstruments(rules) : []
    return [...(this.getCurrentExchange(exchange)?.arrInst ?? [])]
  }

  populateOrderTypes(exchange: string, segment: SegmentId): OrderType[] {
    return this.getCurrentExchange(exchange) ? orderTypesOf(segment) : []
  }

  populateValidity(exchange: string, segment: SegmentId): Validity[] {
    return this.getCurrentExchange(exchange) ? validitiesOf(segment) : []
  }

  populateProductTypes(exchange: string, segment: SegmentId, withoutBracket: boolean): Product[] {
    const products = this.getCurrentExchange(exchange) && this.dcProductType.getItem(segment)
    const offered = products ? (products.split(c.C_S_RECORD_DELIMITER) as Product[]) : []
    return offered.filter((product) => !withoutBracket || product !== c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT)
  }

  // Which fields of a ticket apply; nothing for an exchange without rules.

  enableDisable(exchange: string, instrument: string) {
    return this.getCurrentExchange(exchange)?.enableDisable(instrument)
  }

  getDetailsForOrderType(exchange: string, orderType: string, instrument: string) {
    return this.getCurrentExchange(exchange)?.getDetailsForOrderType(orderType, instrument)
  }

  getDetailsForValidity(exchange: string, validity: string, instrument: string, orderType: string) {
    return this.getCurrentExchange(exchange)?.getDetailsForValidity(validity, instrument, orderType)
  }

  getDetailsForMktProtPerc(
    exchange: string,
    mappedSegment: SegmentId,
    price: Price,
    segment: SegmentId,
    secondPrice: Price,
    product: string,
  ) {
    const found = this.getCurrentExchange(exchange)
    return found?.getDetailsForMktProtPerc(mappedSegment, price, segment, secondPrice, product)
  }

  getDayValueForValidity(exchange: string, validity: string) {
    return this.getCurrentExchange(exchange)?.getDayValueForValidity(validity)
  }

  validateScripDetails(exchange: string, selection: ScripSelection) {
    return this.getCurrentExchange(exchange)?.validateScripDetails(selection)
  }

  getMapMarketSegmentId(exchange: string, segment: SegmentId) {
    return this.getCurrentExchange(exchange)?.dcMapMarketSegementId.getItem(segment) ?? undefined
  }

  populateExchanges(page: number) {
    const offered =
      page === c.C_V_ORDERENTRY_PAGE ? this.exchangeMaster.getItem('Exchange') : onPage.get(page)
    return this.arrExch.filter((exchange) => offered?.includes(exchange))
  }

  // The state of the markets.

  /** Passes a market status message of the feed on to the exchanges. Returns whether a market has changed its state. */
  hearMarketStatus(message: string) {
    const states = () => exchanges.flatMap(({ segments }) => segments.map(({ id }) => this.getMktStatus(id)))
    const before = states().join()
    for (const session of sessionsIn(message))
      for (const exchange of this.objects.values()) exchange.populateMarketStatus(...session)
    return states().join() !== before
  }

  /** Segments that report no state count as open. */
  getMktStatus(segment: SegmentId) {
    const id = Number(segment)
    const exchange = exchanges.find(({ segments }) => segments.some((one) => one.id === id && one.name))
    if (!exchange) return 'OPEN'
    return this.getCurrentExchange(exchange.text)?.getStatus(id) ?? '-'
  }

  /** The auctions of an exchange; in refresh mode `rows` have been asked for and are taken over first. */
  getAuctionData(name: string, mode: number, rows: clsAuctionSessionStatus[]) {
    const main = exchangeNamed(name)?.segments[0]?.id ?? -1
    const exchange = this.getCurrentExchange(name)
    if (!exchange || this.exchangeAllowed.getItem(main) !== c.C_S_ON) return []
    if (mode !== c.C_S_REFRESH_MODE) return exchange.getAuctionStatusData()
    exchange.replaceAuctionStatus(rows)
    const auctions = exchange.getAuctionStatusData()
    // Half an answer is not shown as the present state.
    return rows.length < auctions.length ? [] : auctions
  }

  // What holds for everybody.

  populateMarginDD() {
    return [c.C_S_FULL_MARGIN, c.C_S_FIXED_MARGIN]
  }

  populateValidityForSpread = populateValidityForSpread
  getExchangeIdforWebAdmin = getExchangeIdforWebAdmin

  getQtyLotCaption = quantities.getQtyLotCaption
  getQtyIncVal = quantities.getQtyIncVal
  returnPrecisionForPrice = quantities.returnPrecisionForPrice
  getLifeTimeHighCaption = clsTradingMethod.getLifeTimeHighCaption
  getLifeTimeLowCaption = clsTradingMethod.getLifeTimeLowCaption

  getOrderType = codes.getOrderType
  getValidityValue = codes.getValidityValue
  getProductTypeValue = codes.getProductTypeValue
  derivePriceforMarketOrder = prices.derivePriceforMarketOrder
  derivePriceforBracketMarketOrder = prices.derivePriceforBracketMarketOrder
  deriveSLOrdPriceforBracketMarketOrder = prices.deriveSLOrdPriceforBracketMarketOrder

  getDiscQtyFillValue = disclosed.getDiscQtyFillValue
  calculateDiscQty = disclosed.calculateDiscQty
  isPrimaryValidation = disclosed.isPrimaryValidation
  isSecondaryValidation = disclosed.isSecondaryValidation
  fillParticipantId = fillParticipantId
  setPreferences = setPreferences

  isSpotSegment = isSpotSegment
  getMarketSegmentIdForIndex = getMarketSegmentIdForIndex
  getSecurityInfo = getSecurityInfo

  getMktStatusDesc = getMktStatusDesc
  getMktStatusColor = getMktStatusColor
}
