import { Model } from '@/core/screen'
import type { WatchlistPage } from './watchlist.page'

export class WatchlistEvents extends Model {
  constructor(private readonly page: WatchlistPage) {
    super()
  }
}
