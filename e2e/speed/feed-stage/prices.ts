import { clsScripKey } from '@/core/records'
import { Screen } from '@/core/screen'
import { quotesOf } from '@/feed'

export const count = Number(new URLSearchParams(location.search).get('scrips'))

/** A list whose scrips are all followed, in view or not. */
export class Prices extends Screen {
  readonly quotes = quotesOf(this)
  readonly scrips = Array.from({ length: count }, (_, token) => new clsScripKey(1, token))

  onCreate() {
    this.quotes.want('touchline', this.scrips)
  }
}
