import { SqliteService, type Scope, type ScripRow } from '@/core/database'
import { g } from '@/core/state'
import { path } from '@/services/gateway'

export const pageSize = 25

/** A text is looked for when it has not changed for so many milliseconds. */
export const typingPause = 500

/** Shorter texts search nothing. */
export const isSearchable = (text: string) => text.length >= 2 && /[\p{L}\p{N}]/u.test(text)

/** The sum of the segments whose prices the person may see; -1 for all. */
export const viewAllowed = () => g.User.viewAllowed || -1

const request = (text: string, pageNo: number, recordTo: number) => ({
  sSearchText: text,
  pageNo,
  recordTo,
  viewAllowed: viewAllowed(),
  removeIndex: true,
  urlpath: path`${text}/${viewAllowed()}/${pageNo}/${recordTo}/true`,
})

/** A page of the instruments that a text finds, the likeliest first. `scope` holds the search to a part of the market. */
export async function findScrips(
  text: string,
  { from = 0, count = pageSize, scope }: { from?: number; count?: number; scope?: Scope } = {},
) {
  if (!isSearchable(text)) return []
  return SqliteService.getScrips('getScripLookUp', request(scope ? `${text} ${scope}` : text, from, count))
}

/** The parts of the market in which the text finds something; `first` is the first page of what it finds. */
export const findScopes = (text: string, first: readonly ScripRow[]) =>
  SqliteService.getScripScopes(request(text, 0, pageSize), first)
