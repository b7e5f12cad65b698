/*
 * Checks how a typed text becomes words for the search index, and how the hits are then filtered
 * and ordered. `getScrips` is a small in-memory index over four options; single tests queue
 * answers of their own in front of it. The module under test remembers its latest reading between
 * calls, so the number of queries depends on the order of the searches.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { SqliteService } from '@/core/database'
import { scrip } from '@/core/database/testing/sample-rows'
import { findScrips } from './find-scrips'
import { hitList } from './hit-list'

const options = [
  ['USDINR', '29DEC2026', '85.25'],
  ['USDINR', '25JAN2027', '85.5'],
  ['USDINR', '29JAN2027', '85.25'],
  ['IDEA', '29DEC2026', '10'],
].map(([sSymbol, nExpiryDate1, nStrikePrice1]) => scrip({ sSymbol, nExpiryDate1, nStrikePrice1 }))

const nameOf = (row: (typeof options)[number]) => `${row.sSymbol} ${row.nExpiryDate1} ${row.nStrikePrice1}`

/** Matches as the index does: whole words, and the last one as a prefix. */
const getScrips = vi.fn(async (_query: string, { sSearchText }: { sSearchText: string }) => {
  // Splitting at the dot turns a strike of 85.25 into the terms 85 and 25, so 25 can match a
  // strike as well as a day. "USDINR 25 DEC CE" thus hits the option of 29 December, which the
  // search has to reject.
  const words = sSearchText.replace(/ CURNCY$/, '').split(/[ .]/)
  const last = words.pop()!
  return options.filter((row) => {
    const terms = `${nameOf(row)} ${row.nExpiryDate1.slice(2, 5)} CE`.split(/[ .]/)
    return words.every((word) => terms.includes(word)) && terms.some((term) => term.startsWith(last))
  })
})
vi.spyOn(SqliteService, 'getScrips').mockImplementation(getScrips as never)
beforeEach(() => void getScrips.mockClear())

test.each([
  ['USDINR 29 DEC 85.25 CE', ['USDINR 29DEC2026 85.25']],
  ['USDINR JAN 25 CE', ['USDINR 25JAN2027 85.5']],
  ['USDINR 25 DEC CE', []],
  ['USDINR 25 DEC 85 CE', []],
  ['USDINR 25 DEC 85.25 CE', []],
  ['USDINR DEC 25 CE', []],
  ['IDEA 10 DEC 10 CE', []],
  ['IDEA 10 DEC CE', ['IDEA 29DEC2026 10']],
])('%s finds %j and no contract of another day', async (text, names) => {
  expect((await findScrips(text)).map(nameOf)).toEqual(names)
  // With a scope the words come from `indexText`, a different path from the first page above.
  expect((await findScrips(text, { scope: 'CURNCY' })).map(nameOf)).toEqual(names)
})

test('a text with a date costs one query for each page and tab', async () => {
  const text = 'USDINR 29 JAN CE'
  await findScrips(text)
  await findScrips(text, { from: 25 })
  await findScrips(text, { scope: 'CURNCY' })
  // The first search settles the reading; the next page and the tab reuse it instead of trying
  // readings again.
  expect(getScrips).toHaveBeenCalledTimes(3)
})

const future = { sSymbol: 'TCS', sInstrumentName: 'FUTSTK', nExpiryDate1: '29DEC2026' }

test('a spread comes before the future that shares the words of its name', async () => {
  const names = ['TCS-FUTSTK-29DEC2026', 'TCS-FUTSTK-DEC-FEB', 'TCS-FUTSTK-DEC-JAN']
  // The position serves as `nSpread`, so the first row, with 0, is the plain future.
  const rows = names.map((sSecurityDesc, nSpread) => scrip({ ...future, sSecurityDesc, nSpread }))
  // The empty answer makes the search go on to its next reading, which gets the rows.
  getScrips.mockResolvedValueOnce([]).mockResolvedValueOnce(rows)
  const found = await findScrips('TCS DEC-JAN')
  expect(found.map(({ sSecurityDesc }) => sSecurityDesc)).toEqual([names[2], names[0], names[1]])
})

test('a contract that has expired since the master was made is not listed', async () => {
  // Token 0 expired long ago, token 1 expires far in the future.
  const rows = [1, 4e9].map((nExpiryDate, nToken) => scrip({ ...future, nExpiryDate, nToken }))
  getScrips.mockResolvedValueOnce(rows)
  const hits = hitList('TCS FUT')
  await hits.load()
  expect(hits.shown.map(({ nToken }) => nToken)).toEqual([1])
})
