/*
 * Times a ranked page of search results against the index's bare lookup, over 138,000 generated
 * instruments. The master is zipped first and a mocked request hands it out. Mode, description and
 * mock have to be in place before the service is told to load.
 */
import { afterAll, bench, describe, vi } from 'vitest'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { SqliteService } from '..'
import { describedMaster, instruments, zippedMaster } from './small-master'

// A ranked page of hits, with permissions and all, beside the floor: the index's own first hits, unsorted.

const names = Array.from({ length: 3000 }, (_, i) =>
  `${'ABCDEFGHIJKLMNOPQRST'[i % 20]}${i.toString(36)}`.toUpperCase(),
)
/**
 * Each of the 3000 names gets all 46 instruments under its own symbol. nToken is the position
 * among those 46, so it repeats from name to name.
 */
const rows = names.flatMap((name) =>
  instruments.map((row, i) => ({
    ...row,
    ...{ sSymbol: name, nToken: i, search: `${name} ${String(row.search)}` },
  })),
)

const body = await zippedMaster(rows)
vi.spyOn(http, 'request').mockResolvedValue({
  url: '',
  status: 200,
  statusText: '',
  ok: true,
  headers: {},
  body,
})
g.sqliteMode = 'true'
g.sqliteMaster = [
  { ...describedMaster('1'), select: 'SELECT scripmaster.* FROM scripsearch JOIN scripmaster ON id = docid' },
]
await SqliteService.getDBFromURL()
afterAll(() => vi.restoreAllMocks())

/**
 * The first group holds 42 texts: 20 whole names, ten names cut to two and to three characters,
 * and two phrases.
 */
const groups = {
  'as people type': [
    ...names.slice(0, 600).filter((_, i) => i % 30 === 0),
    ...names
      .slice(1000, 1400)
      .flatMap((name, i) => (i % 40 === 0 ? [name.slice(0, 2), name.slice(0, 3)] : [])),
    ...['NIFTY 25000 CE', 'A1 FUT'],
  ],
  'a word that nearly every row has': ['NSE'],
}

for (const [name, texts] of Object.entries(groups))
  describe(`${name}, among ${rows.length} instruments`, () => {
    // One iteration runs through all texts of the group, so compare times only within a group.
    bench('the floor', async () => {
      for (const text of texts) await SqliteService.searchData(text, 0, 25)
    })
    bench('ranked', async () => {
      for (const sSearchText of texts)
        await SqliteService.getScrips('getScripLookUp', { sSearchText, viewAllowed: 2 ** 30 - 1 })
    })
  })
