import { watch } from 'vue'
import { clsConstants as c } from '@/core/constants'
import type { clsScripKey } from '@/core/records'
import { Model } from '@/core/screen'
import { limitOf, type Exits } from '@/exchange/orders/draft'
import { quotesOf, type QuoteHolder } from '@/feed'
import type { PopupOrderEntry } from '../ticket/ticket.page'
import type { MainLeg } from './leg-checks'
import { fetchMarginPlusparams, type MarginPlus } from './margin-plus'
import { exitRangesOf, permittedBand } from './ranges'

/** How long a price that the ranges need is waited for, in milliseconds. */
export const pricePatience = 3000

function until(isThere: () => unknown) {
  return new Promise<void>((resolve) => {
    if (isThere()) return resolve()
    const timer = setTimeout(end, pricePatience)
    const stop = watch(isThere, end)
    function end() {
      clearTimeout(timer)
      stop()
      resolve()
    }
  })
}

/** The broker's parameters for the ticket's listing, and the ranges that follow from them at the current prices. */
export class ExitLimits extends Model {
  private readonly replies = new Map<string, MarginPlus>()
  private readonly requests = new Map<string, Promise<MarginPlus | undefined>>()
  private readonly quotes: QuoteHolder
  private underlyingLTP = 0

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.quotes = quotesOf(page)
  }

  private get listing() {
    return String(this.page.draft.scrip.scripDet)
  }

  /** Undefined until the gateway has replied for this listing. */
  get reply() {
    return this.replies.get(this.listing)
  }

  /** A cover order's stop-loss leg is handed over with its own side and price, not with those of its entry. */
  get mainLeg(): MainLeg {
    const { draft, mode, prices } = this.page
    const [limit, last] = [limitOf(draft), Number(prices.last) || 0]
    // Once a part of the entry has traded, a stop may follow the market past the entry's price.
    // A limit that the client changes must still fit the stop.
    const mayHaveTrailed = draft.original?.tradedQuantity && draft.original.price === limit && last
    return {
      isBuy: (draft.side === c.C_S_ORDER_BUY_TEXT) !== mode.isStopLeg,
      price: mode.isMainLegLocked || mayHaveTrailed ? 0 : limit,
      last,
    }
  }

  private get basis() {
    const params = this.reply?.params
    const band = params && permittedBand(params, this.page.prices)
    const { isBuy, price, last } = this.mainLeg
    const reference = price || last
    return band && reference ? { params, band, isBuy, reference } : undefined
  }

  /** Whether the prices that the ranges depend on have arrived. */
  get hasPrices() {
    return this.basis !== undefined
  }

  rangesFor(entries: Exits, isValidating = false) {
    return this.basis && exitRangesOf({ ...this.basis, entries, isValidating })
  }

  /** Requests the parameters once per listing, and gives the first quote time to arrive. */
  async load(wantsBracket: boolean) {
    const { listing, requests } = this
    if (!this.reply) {
      const request =
        requests.get(listing) ??
        fetchMarginPlusparams(this.page.draft.scrip, wantsBracket, this.priceOfUnderlying)
      requests.set(listing, request)
      const reply = await request.finally(() => requests.delete(listing))
      if (reply) this.replies.set(listing, reply)
    }
    if (this.reply?.params) await until(() => this.hasPrices)
  }

  /** Takes only a quote that arrives from now on: an older one could put the option on the wrong side of the money. */
  async priceOfUnderlying(underlying: clsScripKey) {
    this.underlyingLTP = 0
    this.quotes.want('depth', [underlying], ({ LTP }) => (this.underlyingLTP = Number(LTP) || 0))
    await until(() => this.underlyingLTP)
    this.quotes.want('depth', [])
    return this.underlyingLTP
  }
}
