/*
 * Builds one row for each scrip that `tradable` returns, paired with the tick found by its key.
 */
import type { clsScripDetail, clsScripKey } from '@/core/records'
import type { Tick } from '@/feed'
import { tradable } from '../public/tradable'
import { WatchlistRow } from './watchlist-row'

export const rowsOf = (scrips: readonly clsScripDetail[], tick: (scrip: clsScripKey) => Tick) =>
  tradable(scrips).map((scrip) => new WatchlistRow(scrip, tick(scrip.scripDet)))
