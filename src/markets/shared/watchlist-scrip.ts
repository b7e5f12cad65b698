import { ParamService } from '@/core/browser'
import type { clsScripKey } from '@/core/records'

/** Leaves a scrip for the panel that adds it to a watchlist, with the text under which the list finds it. */
export function offerToWatchlist(key: clsScripKey, symbol: string) {
  ParamService.scripData = key
  ParamService.sSettings = JSON.stringify({ scrip_info: symbol })
  return key
}
