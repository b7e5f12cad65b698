import type { ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import { expiryLabel } from '@/scrips/public/scrip-names'
import { feedKeyOf, underlyingOf } from '@/services/scrips'
import { dateDiffernece } from '../public/greeks'

export interface ExpiryEntry {
  /** "25JAN2024" */
  Date: string
  daysDifference: number
  Exchange: string
}

/** What was picked in the calculators' search, with the hits of the same symbol and exchange. */
export interface PickedContract {
  row: ScripRow
  /** The last price of the underlying, whether that or a contract on it was picked; "" when it is not known. */
  price: string
  sisters: readonly ScripRow[]
}

/** Shares, and the spot prices of commodities ("FUTSPT") and currencies, which the search lists too. */
const isUnderlying = ({ sInstrumentName }: ScripRow) => !/^(FUT|OPT)(?!SPT)/.test(sInstrumentName)

/** The scrip whose price a calculation starts from. A contract's own price is what the result is compared with. */
export const spotKeyOf = (row: ScripRow) => (isUnderlying(row) ? feedKeyOf(row) : underlyingOf(row))

/** The expiry of the calculated contract and the days until then; both can be typed. */
export class ContractDays extends Model {
  originalList: ExpiryEntry[] = []
  /** As chosen ("25 JAN '24") or as typed. */
  expiryDate = ''
  difference: string | number = ''
  popupContractDays = false

  /** Offers the contracts' expiries, in the order of the search, and chooses that of the picked contract. */
  take({ row, sisters }: PickedContract) {
    this.clear()
    const expiries = new Set(sisters.map(({ nExpiryDate1 }) => nExpiryDate1).filter(Boolean))
    // All of them are of the picked contract's exchange.
    this.originalList = [...expiries].map((Date) => ({
      Date,
      daysDifference: dateDiffernece(Date),
      Exchange: row.sExchange,
    }))
    const own = this.originalList.find(({ Date }) => Date === row.nExpiryDate1)
    const entry = own ?? (isUnderlying(row) ? this.originalList[0] : undefined)
    if (entry) this.selectedItem(entry)
  }

  clear() {
    this.originalList = []
    this.expiryDate = this.difference = ''
    this.popupContractDays = false
  }

  /** What the list shows: the expiries that contain the typed text, or all while the field has a chosen one. */
  get expiryDayDiffList() {
    const text = this.expiryDate.toUpperCase()
    return this.chosen ? this.originalList : this.originalList.filter(({ Date }) => Date.includes(text))
  }

  /** The entry that the field names; undefined for any other text. */
  get chosen() {
    return this.originalList.find(({ Date }) => expiryLabel(Date) === this.expiryDate)
  }

  get isComplete() {
    return String(this.difference) !== '' && !(this.expiryDayDiffList.length && !this.expiryDate)
  }

  showContractDays() {
    this.popupContractDays = this.originalList.length > 0
  }

  setDays(text: string) {
    this.difference = text
  }

  searchContract(text: string) {
    this.expiryDate = text
    this.popupContractDays = true
  }

  selectedItem(entry: ExpiryEntry) {
    this.expiryDate = expiryLabel(entry.Date)
    this.difference = entry.daysDifference
    this.popupContractDays = false
  }

  step(by: 1 | -1) {
    this.popupContractDays = false
    this.difference = stepped(this.difference, by)
  }
}

/** One more or one less; an empty field counts as 0, and nothing goes below that. */
export function stepped(value: string | number, by: 1 | -1) {
  const number = parseFloat(String(value)) || 0
  return by < 0 && number <= 0 ? number : Number((number + by).toFixed(4))
}
