import type { clsScripKey } from '@/core/records'

/** What the add-to-watchlist panel needs of a scrip. */
export interface ScripToAdd {
  Scrip: clsScripKey
  /** The list keeps it, so that a search finds the scrip there. */
  searchText: string
}
