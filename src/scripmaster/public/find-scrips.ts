import { SqliteService, type Scope, type ScripRow } from '@/core/database'
import { g } from '@/core/state'
import { contractText } from '@/scrips/public/scrip-names'
import { path } from '@/services/gateway'
import { hasWrongExpiry, legsIn, readingsOf } from '../search/search-readings'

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

const lookUp = (words: string, from: number, count: number) =>
  SqliteService.getScrips('getScripLookUp', request(words, from, count))

/** The reading that the latest search has settled on, so that its other tabs and pages need not look for it again. */
let latest: { key: string; words: string } | undefined
const keyOf = (text: string) => `${viewAllowed()} ${text}`

/** Tries the text's readings until one has hits, and returns it with its first page. */
async function firstPage(text: string, count: number) {
  for (const words of readingsOf(text)) {
    const rows = await lookUp(words, 0, count)
    if (!rows[0] || hasWrongExpiry(text, rows[0])) continue
    latest = { key: keyOf(text), words }
    return { words, rows }
  }
  if (latest?.key === keyOf(text)) latest = undefined
  return { rows: [] }
}

/** The text in words that the search index has, or undefined when none of its readings finds anything. */
export async function indexText(text: string) {
  const [reading, ...others] = readingsOf(text)
  if (!others.length) return reading
  return (latest?.key === keyOf(text) ? latest : await firstPage(text, 1)).words
}

/** One page of matches, best first. `scope` limits the search to a part of the market. Rejects when the search fails. */
export async function findScrips(
  text: string,
  { from = 0, count = pageSize, scope }: { from?: number; count?: number; scope?: Scope } = {},
) {
  if (!isSearchable(text)) return []
  if (!scope && from === 0) return spreadFirst(text, (await firstPage(text, count)).rows)
  const words = await indexText(text)
  return words ? spreadFirst(text, await lookUp(scope ? `${words} ${scope}` : words, from, count)) : []
}

/** The future of the near month has all the words of a spread's name, and would come before it. */
function spreadFirst(text: string, rows: ScripRow[]) {
  const legs = legsIn(text)
  if (!legs) return rows
  const isNamed = (row: ScripRow) => Boolean(row.nSpread) && contractText(row).startsWith(legs)
  return [...rows.filter(isNamed), ...rows.filter((row) => !isNamed(row))]
}

/** One page of an exchange's futures or options, from the segments in which the user may trade. Rejects on failure. */
export async function findContracts(text: string, exchange: string, kind: 'FUT' | 'OPT', from: number) {
  const words = isSearchable(text) && (await indexText(text))
  if (!words) return []
  // The filters are split at blanks, so "NSE COMM" has to be one word.
  const otherParam = `${exchange.replaceAll(' ', '')} ${kind}`
  const mask = g.User.loginAllowed || -1
  return SqliteService.getScrips('getScripLookUp', {
    ...request(words, from, pageSize),
    otherParam,
    viewAllowed: mask,
    urlpath: path`${`${words} ${otherParam}`}/${mask}/${from}/${pageSize}/true`,
  })
}

/** The parts of the market in which the text finds something; `first` is its first page of matches. */
export async function findScopes(text: string, first: readonly ScripRow[]) {
  const words = await indexText(text)
  return words ? SqliteService.getScripScopes(request(words, 0, pageSize), first) : []
}
