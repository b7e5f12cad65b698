import { SqliteService, type Scope, type ScripRow } from '@/core/database'
import { g } from '@/core/state'
import { path } from '@/services/gateway'
import { readingsOf } from './search-readings'

export const pageSize = 25

export const searchFailure = 'Error in searching contracts, kindly try again.'

/** The search starts when the text has not changed for this many milliseconds. */
export const typingPause = 500

/** A search needs two characters, with at least one letter or digit. */
export const isSearchable = (text: string) => text.length >= 2 && /[\p{L}\p{N}]/u.test(text)

/** The sum of the segments whose prices the user may see; -1 for all. */
export const viewAllowed = () => g.User.viewAllowed || -1

const request = (text: string, pageNo: number, recordTo: number) => ({
  sSearchText: text,
  pageNo,
  recordTo,
  viewAllowed: viewAllowed(),
  removeIndex: true,
  urlpath: path`${text}/${viewAllowed()}/${pageNo}/${recordTo}/true`,
})

/**
 * The text in words that the search index has: the first of its readings that finds anything. All tabs and pages of
 * a search use the same reading. Most texts have only one, which costs no query.
 */
export async function indexText(text: string) {
  const readings = readingsOf(text)
  for (const reading of readings.slice(0, -1)) {
    if ((await SqliteService.getScrips('getScripLookUp', request(reading, 0, 1))).length) return reading
  }
  return readings.at(-1)!
}

/** One page of matches, best first. `scope` limits the search to a part of the market. Rejects when the search fails. */
export async function findScrips(
  text: string,
  { from = 0, count = pageSize, scope }: { from?: number; count?: number; scope?: Scope } = {},
) {
  if (!isSearchable(text)) return []
  const words = await indexText(text)
  return SqliteService.getScrips('getScripLookUp', request(scope ? `${words} ${scope}` : words, from, count))
}

/** The parts of the market in which the text finds something; `first` is the first page of what it finds. */
export const findScopes = async (text: string, first: readonly ScripRow[]) =>
  SqliteService.getScripScopes(request(await indexText(text), 0, pageSize), first)
