import type { OrderType, Product } from '@/core/constants'
import { given } from '@/market/scrips/contract-parts'
import { getExchangeColor, getExchangeName } from '@/market/segments/exchange-names'
import { clsScripKey } from './scrip-key'

/** One tradable instrument: its key and the facts of the scrip master that screens show and orders need. */
export class clsScripDetail {
  scripDet = new clsScripKey()
  symbol = ''
  _Series = ''
  _InstrumentName = ''
  _ExchangeName = ''
  /** "25JAN2024"; "0", "" or "NA" when the instrument has none. */
  _ExpiryDate = ''
  _OptionType = ''
  _StrikePrice = ''
  MarketLot = 1
  PriceTick = 1
  DecimalLocator: string | number = '100'
  SecurityDesc = ''
  MWSecurityDesc = ''
  ISIN = ''
  SPOS = ''
  POS = ''
  /** 1 for a spread contract. */
  Spread = 0
  maxSingleTransactionQty = 0
  AssetToken = 0
  FIILimit: number | string = 0
  NRILimit: number | string = 0
  FOExists = 0
  sQtyUnit = ''
  MarginTypeIndicator = 0
  /** Only bonds have one; 0 when not set. */
  maturityDate = 0
  /** The master's raw expiry: seconds since 1 January 1980. */
  expiryInMilliSec = 0
  isIndex = false
  /** 1 for an index itself. */
  spotIndex = 0
  nSequenceNo: number | string = ''
  priceNumerator = 1
  priceDenominator = 1
  genNumerator = 1
  genDenominator = 1
  intrinsicValue = 1
  nIssuedCapital = 0
  sSurvMeasureDescription = ''

  displaySymbol = ''
  displayExchange = ''
  displayExpiryDate = ''
  displayStrikePrice = ''
  displayOptionType = ''
  displayInstrument = ''
  exchangeColorCss = ''

  // What screens add to a record of their own.
  declare sIndexDesc?: string
  declare IssuedCapital?: number | string
  declare selected?: boolean
  /** The market depth on show and the alert being edited; their screens know the form. */
  declare BestFive?: unknown
  declare alertobj?: unknown

  // The last quote, as shown.
  declare LTP?: string
  declare NetChangeInRs?: string
  declare PercNetChange?: string
  declare PercNetChangeRaw?: number | string
  declare LTPTrend?: string
  declare BuyPrice?: string
  declare BuyQty?: string
  declare SellPrice?: string
  declare SellQty?: string

  // An order for the instrument, as order carts keep it.
  declare OrderType?: OrderType
  declare Quantity?: number | string
  declare Price?: number | string
  declare ProductType?: Product | ''
  declare TransactionType?: string
  declare TriggerPrice?: number | string
  declare is_amo?: boolean
  declare disclosed_quantity?: number | string
  declare validity?: string
  declare validity_days?: number | string

  get Series() {
    return this._Series
  }
  set Series(value: string) {
    this._Series = value
  }

  get InstrumentName() {
    return this._InstrumentName
  }
  set InstrumentName(value: string) {
    this._InstrumentName = value
  }

  get ExchangeName() {
    return this._ExchangeName
  }
  set ExchangeName(value: string) {
    this._ExchangeName = value
  }

  get ExpiryDate() {
    return this._ExpiryDate
  }
  set ExpiryDate(value: string) {
    this._ExpiryDate = value
  }

  get OptionType() {
    return this._OptionType
  }
  set OptionType(value: string) {
    this._OptionType = value
  }

  get StrikePrice() {
    return this._StrikePrice
  }
  set StrikePrice(value: string) {
    this._StrikePrice = value
  }

  /** Makes the texts of the scrip's name line; called last, when the record has been filled. */
  formatScripDisplayName() {
    const segment = this.scripDet.MktSegId
    this.ExchangeName = getExchangeName(segment)
    this.displayExchange = this.ExchangeName
    this.exchangeColorCss = getExchangeColor(segment)
    this.displaySymbol = this.symbol
    this.displayInstrument = this.InstrumentName
    this.displayExpiryDate = given(this.ExpiryDate)
    this.displayOptionType = given(this.OptionType)
    this.displayStrikePrice = this.displayOptionType && shortNumber(given(this.StrikePrice))
  }
}

/** "48000.00" → "48000" */
const shortNumber = (text: string) => (text && Number.isFinite(Number(text)) ? String(Number(text)) : text)
