import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { sqlite } from '@/platform/database/sqlite'
import { http } from '@/platform/http'
import { SqliteService } from '..'
import { describedMaster, instruments, valuesOf, zippedMaster } from '../testing/small-master'
import type { ScripRow } from './rows'

const zip = await zippedMaster()
const reply = { url: '', status: 200, statusText: '', ok: true, headers: {} }
const download = vi.spyOn(http, 'request')
const gateway = vi.spyOn(HttpService, 'getJson')
vi.spyOn(console, 'error').mockImplementation(() => {})

const state = () => LocalStorageService.getItem(c.SCRIP_ONBOARD_KEY)
const build = () => LocalStorageService.getItem(c.SCRIP_ONBOARD_DATE)
const announce = (version: string) => (g.sqliteMaster = [describedMaster(version)])

beforeEach(async () => {
  download.mockReset().mockResolvedValue({ ...reply, body: zip })
  gateway.mockReset().mockRejectedValue(new Error('nobody there'))
  g.sqliteMode = 'true'
  announce('1')
  await SqliteService.getDBFromURL()
  download.mockClear()
})

const named = ({ sSymbol, sSeries, sExchange, nExpiryDate1, nStrikePrice1, sOptionType }: ScripRow) =>
  [sSymbol, sSeries, nExpiryDate1, Number(nStrikePrice1) || '', sOptionType, sExchange]
    .filter(Boolean)
    .join(' ')
const look = async (sSearchText: string, more = {}) =>
  (await SqliteService.getScrips('getScripLookUp', { sSearchText, removeIndex: true, ...more })).map(named)

test.each([
  ['RELI', []],
  ['SBI', ['SBICARD EQ NSE', 'SBIN EQ NSE', 'SBIN A BSE']],
  ['SBIN', ['SBIN EQ NSE', 'SBIN A BSE', 'SBIN N5 NSE', 'SBIN 28MAR2024 NSE']],
  ['BAJAJ-AUTO', ['BAJAJ-AUTO EQ NSE']],
  ['bajaj', ['BAJAJ-AUTO EQ NSE', 'BAJFINANCE EQ NSE']],
  ['M&M', ['M&M EQ NSE', 'M&MFIN EQ NSE']],
  ['NIFTY 25', ['NIFTY 28MAR2024 25000 CE NSE', 'NIFTY 28MAR2024 25000 PE NSE']],
  ['NIFTY', ['NIFTYBEES EQ NSE', 'NIFTY 28MAR2024 NSE', 'NIFTY 28MAR2024 24900 CE NSE']],
  ['NIFTY 25000 CE', ['NIFTY 28MAR2024 25000 CE NSE', 'NIFTY 25APR2024 25000 CE NSE']],
  ['SBI" OR (search:*', []],
  ['state NEAR bank', []],
  ['---', []],
  ['', []],
  ['x'.repeat(100), []],
  // A scope behind the text is a filter, so that the last of the person's words may still be a beginning.
  ['SB EQUITIES', ['SBICARD EQ NSE', 'SBIN EQ NSE', 'SBIN A BSE', 'SBIN N5 NSE']],
  ['SB FUT', ['SBIN 28MAR2024 NSE', 'SBIN 25APR2024 NSE', 'SBIN 28MAR2024 NSE']],
  ['GO COMMDTY', ['GOLD 25APR2024 MCX', 'GOLD 28MAR2024 NSECOMM', 'GOLD 28MAR2024 65000 CE MCX']],
  ['U CURNCY', ['USDINR 28MAR2024 NSECDS']],
])('the search %j begins with %j', async (text, first) => {
  const found = await look(text)
  expect(found.slice(0, first.length || 25)).toEqual(first)
  expect(gateway).not.toHaveBeenCalled()
})

test('filters come before the page is cut: neither permissions nor an exchange shorten it', async () => {
  expect(await look('SBIN', { viewAllowed: 8 + 4, recordTo: 2 })).toEqual([
    'SBIN A BSE',
    'SBIN 28MAR2024 600 CE BSE',
  ])
  expect(await look('GOLD', { otherParam: 'MCX FUT' })).toEqual(['GOLD 25APR2024 MCX'])
  expect(await look('GOLD', { otherParam: '' })).toHaveLength(7)
  const all = await look('SBIN', { recordTo: 100 })
  // Pages that end before, at and after the first option.
  for (const cut of [5, 6, 9])
    expect([...(await look('SBIN', { recordTo: cut })), ...(await look('SBIN', { pageNo: cut }))]).toEqual(
      all,
    )
})

test('sorting rows gives the same order as the phone, whatever order they come in', async () => {
  for (const text of ['SBIN', 'GOLD', 'NIFTY', 'BAJAJ']) {
    const rows = await SqliteService.getScrips('getScripLookUp', { sSearchText: text, recordTo: 100 })
    const shuffled = rows.toSorted((a, b) => ((Number(a.nToken) * 7) % 13) - ((Number(b.nToken) * 7) % 13))
    expect(SqliteService.getSortedScrips(shuffled, text).map(named)).toEqual(rows.map(named))
  }
})

test('the tabs are those in which a text has hits', async () => {
  const scopes = (sSearchText: string) => SqliteService.getScripScopes({ sSearchText }, [])
  expect(await scopes('GOLD')).toEqual(['EQUITIES', 'FUT', 'OPT', 'COMMDTY'])
  expect(await scopes('USD')).toEqual(['FUT', 'CURNCY'])
})

test('look-ups answer in the order on which screens rely', async () => {
  const rows = async (...[query, request]: Parameters<typeof SqliteService.getScrips>) =>
    (
      await (SqliteService.getScrips as (q: typeof query, r: typeof request) => Promise<ScripRow[]>)(
        query,
        request,
      )
    ).map(named)
  expect(await rows('getScripbyISIN', { sISINCode: 'INE062A01020' })).toEqual(['SBIN EQ NSE', 'SBIN A BSE'])
  expect(await rows('getScripbyISIN', { sISINCode: '' })).toEqual([])
  expect(await rows('getScripbyAssetToken', { nAssetToken: '26000', sInstrumentName: 'FUTIDX' })).toEqual([
    'NIFTY 28MAR2024 NSE',
  ])
  const chain = { sSymbol: 'SBIN', nExpiryDate1: '28MAR2024', viewAllowed: 2 }
  expect(await rows('getScripFromInstrumentAndExchange', { ...chain, sInstrumentName: 'OPT' })).toEqual(
    [590, 600, 610].flatMap((strike) => ['CE', 'PE'].map((side) => `SBIN 28MAR2024 ${strike} ${side} NSE`)),
  )
  const future = { sSymbol: 'SBIN', sInstrumentName: 'FUTSTK', viewAllowed: -1 }
  const futures = await SqliteService.getScrips('getScripFromInstandExchange', future)
  expect(futures.map(({ nSpread, Spread, nExpiryDate1 }) => [nSpread, Spread, nExpiryDate1])).toEqual([
    [0, 0, '28MAR2024'],
    [0, 0, '25APR2024'],
    [1, 1, '28MAR2024'],
  ])
})

test('option chains name their underlying and its expiries in order', async () => {
  const request = { sSearchText: 'SB', otherParam: 'OPT*', viewAllowed: -1 }
  const expryDates = [{ key: '28MAR2024' }, { key: '25APR2024' }]
  expect(await SqliteService.getScrips('getDistinctExpiry', request)).toEqual([
    { sSymbol: 'SBIN', sExchange: 'NSE', sDesc: 'SBIN', expryDates },
    { sSymbol: 'SBIN', sExchange: 'BSE', sDesc: 'SBIN', expryDates },
  ])
  const underlying = { nAssetToken: 3045, sInstrumentName: 'OPT', viewAllowed: 2 }
  expect(await SqliteService.getScrips('getDistinctExpirybyToken', underlying)).toEqual([
    { key: '28MAR2024', sSymbol: 'SBIN' },
    { key: '25APR2024' },
  ])
})

test("the scrips of a list come in the list's order, each once, with the names that screens know", async () => {
  const scrips = [
    { mkt: 'BSE_EQ', token: '3045' },
    { mkt: 'NSE_EQ', token: 3045 },
    { mkt: 'BSE_EQ', token: 3045 },
    { mkt: 'NSE_EQ', token: 1 },
  ]
  const rows = await SqliteService.getScrips('getScripbytokenandMktSegId', { scrips })
  expect(rows.map(named)).toEqual(['SBIN A BSE', 'SBIN EQ NSE'])
  expect(rows[0]).toMatchObject({ DecimalLocator: '100', MWSecurityDesc: 'State Bank of India', Spread: 0 })
})

test('without the phone the gateway is asked; a failed search or list of scrips rejects', async () => {
  g.sqliteMode = 'false'
  const scrips = [{ mkt: 'NSE_EQ', token: 1 }]
  vi.spyOn(HttpService, 'postJson').mockRejectedValueOnce(new Error('offline'))
  await expect(
    SqliteService.getScrips('getScripbytokenandMktSegId', { scrips, reqbody: { scrips } }),
  ).rejects.toThrow('offline')
  vi.spyOn(HttpService, 'postJson').mockResolvedValueOnce({ status: 'error', message: 'Try later' })
  await expect(
    SqliteService.getScrips('getScripbytokenandMktSegId', { scrips, reqbody: { scrips } }),
  ).rejects.toThrow('refused')
  gateway.mockRejectedValue(new Error('unavailable'))
  await expect(look('SBIN', { urlpath: 'SBIN/-1/0/25/true' })).rejects.toThrow('unavailable')
  await expect(SqliteService.getScrips('getDistinctExpiry', { urlpath: 'x' })).rejects.toThrow('unavailable')

  const _source = { ...instruments.at(-1), sSeries: 'NA', nSpread: '0', nPriceBdAttribute: 10_000_000 }
  const debenture = { _source: { ..._source, sInstrumentName: 'EQUITIES' } }
  gateway.mockResolvedValue({ status: true, result: { hits: { hits: [{ _source }, debenture] } } })
  const [row, listedAsNA] = await SqliteService.getScrips('getScripLookUp', { urlpath: 'A%2FB/-1/0/25/true' })
  expect(gateway).toHaveBeenLastCalledWith(
    g.VirtualDirectory,
    'nontransactional/1/v1/getScripLookUp/A%2FB/-1/0/25/true',
  )
  expect(row).toMatchObject({ sSymbol: 'USDINR', sSeries: '', nSpread: 0, DecimalLocator: 10_000_000 })
  expect(listedAsNA).toMatchObject({ sSeries: 'NA' })

  for (const reply of [{ status: true, result: 'unheard of' }, { status: false }, { status: 'error' }]) {
    gateway.mockResolvedValue(reply)
    const ask = (query: string) => SqliteService.getScrips(query as 'getDistinctExpiry', { urlpath: 'x' })
    const ofChains = ['getDistinctExpirybyToken', 'getScripFromInstrumentAndExchange']
    const ofFutures = ['getScripFromInstandExchange', 'getScripbyAssetToken']
    for (const query of ['getScripLookUp', 'getScripbyISIN', 'getDistinctExpiry', ...ofChains, ...ofFutures])
      await expect(ask(query)).rejects.toThrow('refused')
  }
  gateway.mockResolvedValue({ status: false, result: { hits: { hits: [] } } })
  expect(await look('SBIN', { urlpath: 'x' })).toEqual([])
})

test('a gap in the reply takes no other scrip, underlying or expiry away', async () => {
  g.sqliteMode = 'false'
  const [one, other] = instruments.slice(-2)
  const whole = { ...one, sSymbol: 'WHOLE' }
  const hits = [
    null,
    { _source: null },
    { _source: { ...other, sSymbol: null, sISINCode: null } },
    { _source: whole },
  ]
  gateway.mockResolvedValue({ status: true, result: { hits: { hits } } })
  const found = await SqliteService.getScrips('getScripLookUp', { urlpath: 'x' })
  expect(found.map(({ sSymbol }) => sSymbol)).toEqual(['', 'WHOLE'])
  expect(found[0]).toMatchObject({ nToken: other!.nToken, sISINCode: '' })

  const optexp = { buckets: [null, { key: '28MAR2024' }] }
  const buckets = [null, { key: null, optexp: null }, { key: { symbol: 'SBIN' }, optexp }]
  const reply = { status: true, result: { hits: { hits: null }, aggregations: { optsym: { buckets } } } }
  gateway.mockResolvedValue(reply)
  expect(await SqliteService.getScrips('getDistinctExpiry', { urlpath: 'x' })).toEqual({
    aggregations: [
      { key: { symbol: '', exchange: '', desc: '' }, optexp: { buckets: [] } },
      { key: { symbol: 'SBIN', exchange: '', desc: '' }, optexp: { buckets: [{ key: '28MAR2024' }] } },
    ],
  })
})

test('the gateway gives expiries in its own form', async () => {
  g.sqliteMode = 'false'
  const buckets = [{ key: '28MAR2024' }, { key: '25APR2024' }]
  const aggregation = { key: { symbol: 'SBIN', exchange: 'NSE', desc: 'State Bank' }, optexp: { buckets } }
  const aggregations = { optsym: { buckets: [aggregation] } }
  gateway.mockResolvedValue({ status: true, result: { hits: { hits: [] }, aggregations } })
  expect(await SqliteService.getScrips('getDistinctExpirybyToken', { urlpath: '3045/OPTSTK/-1' })).toEqual([
    { key: '28MAR2024', sSymbol: 'SBIN' },
    { key: '25APR2024' },
  ])
  expect(await SqliteService.getScrips('getDistinctExpiry', { urlpath: 'SBIN/OPT/-1' })).toEqual({
    aggregations: [aggregation],
  })
})

test('a build is loaded once; while it comes, searches go to the gateway', async () => {
  expect(await SqliteService.getDBFromURL()).toBe(true)
  expect(download).not.toHaveBeenCalled()

  announce('2')
  gateway.mockResolvedValue({ status: true, result: { hits: { hits: [] } } })
  let arrive = () => {}
  download.mockReturnValue(
    new Promise((resolve) => (arrive = () => resolve({ ...reply, body: zip }))) as ReturnType<
      typeof download
    >,
  )
  const loads = [SqliteService.getDBFromURL(), SqliteService.getDBFromURL()]
  await vi.waitFor(() => expect(download).toHaveBeenCalled())
  expect(await look('SBIN', { urlpath: 'SBIN/-1/0/25/true' })).toEqual([])
  expect(gateway).toHaveBeenCalledOnce()
  expect(await build()).toBe('1')
  arrive()
  expect(await Promise.all(loads)).toEqual([true, true])
  expect(download).toHaveBeenCalledOnce()
  expect([await build(), g.dbBuildVersion]).toEqual(['2', '2'])
  expect(await look('SBIN')).not.toEqual([])
})

test('a failed download leaves the old master at work and is made good at the next login', async () => {
  announce('3')
  download.mockRejectedValueOnce(new Error('no content server'))
  const before = await build()
  // As after a restart of a phone's app that was ended during a download: the old file lies aside until the next fails.
  g.dbBuildVersion = ''
  vi.spyOn(sqlite, 'exists').mockResolvedValueOnce(false)
  // Open screens ask again as soon as they see another build.
  const stop = watch(
    () => g.dbBuildVersion,
    () => look('SBIN', { urlpath: 'SBIN/-1/0/25/true' }),
  )
  expect(await SqliteService.getDBFromURL()).toBe(false)
  stop()
  expect(gateway).not.toHaveBeenCalled()
  expect([await state(), await build(), g.dbBuildVersion]).toEqual([c.SCRIP_ONBOARD_FAILED, before, before])
  expect(await look('SBIN')).not.toEqual([])

  await SqliteService.restartScripOnboard(c.SCRIP_ONBOARD_FAILED)
  expect(await SqliteService.getDBFromURL()).toBe(true)
  expect(download).toHaveBeenCalledTimes(2)
  expect([await state(), await build()]).toEqual([c.SCRIP_ONBOARD_INPROGRESS, '3'])
})

test('a single scrip that is missing on the phone is looked up on the gateway', async () => {
  // On the phone its token belongs to a contract.
  const token = Number(instruments[0]!.nToken)
  const listed = { ...instruments[0], nMarketSegmentId: 1, sSymbol: 'LISTED TODAY' }
  vi.spyOn(HttpService, 'postJson')
    .mockResolvedValueOnce({ status: true, result: [listed] })
    .mockRejectedValueOnce(new Error('offline'))
  const ask = async (...tokens: number[]) => {
    const scrips = tokens.map((token) => ({ mkt: 'NSE_EQ', token }))
    const rows = await SqliteService.getScrips('getScripbytokenandMktSegId', { scrips, reqbody: { scrips } })
    return rows.map(({ sSymbol }) => sSymbol)
  }
  expect([await ask(token, 7), await ask(token), await ask(token)]).toEqual([[], ['LISTED TODAY'], []])
})

test('on a phone without room for a new value, the master that is there answers', async () => {
  const full = vi.spyOn(LocalStorageService, 'setItem').mockRejectedValue(new Error('full'))
  expect(await SqliteService.getDBFromURL()).toBe(false)
  full.mockRestore()
  expect(await look('SBIN')).not.toEqual([])
  expect(gateway).not.toHaveBeenCalled()
})

test('a master without its index counts as missing, whoever cut the load off', async () => {
  announce('4')
  const [info] = g.sqliteMaster
  info!.executeAll = String(info!.executeAll).replace('search FROM', 'unknown FROM')
  expect(await SqliteService.getDBFromURL()).toBe(false)
  expect(await build()).not.toBe('4')
  await expect(look('SBIN', { urlpath: 'SBIN/-1/0/25/true' })).rejects.toThrow()
  expect(gateway).toHaveBeenCalledOnce()

  // As after a restart: the file is there, and the stored build is even the announced one.
  announce('4')
  await LocalStorageService.setItem(c.SCRIP_ONBOARD_DATE, '4')
  expect(await SqliteService.getDBFromURL()).toBe(true)
  expect(download).toHaveBeenCalledTimes(2)
  expect(await look('SBIN')).not.toEqual([])
})

test('a master may pad its texts, leave values out, and index several columns', async () => {
  const rows = [
    { sSymbol: 'ACC', sSeries: 'BE', sSecurityDesc: 'Cement' },
    { sSymbol: 'ACC   ', sSeries: 'EQ ', sSecurityDesc: 'Cement' },
  ]
  download.mockResolvedValue({
    ...reply,
    body: await zippedMaster(rows, 'UPDATE scripmaster SET nIsIndex = NULL'),
  })
  announce('5')
  g.sqliteMaster[0]!.executeAll = `CREATE VIRTUAL TABLE IF NOT EXISTS words USING FTS5(sSymbol, sSecurityDesc,
    content='scripmaster',content_rowid=id, prefix="2,3");
    INSERT INTO words(rowid, sSymbol, sSecurityDesc) SELECT id, sSymbol, sSecurityDesc FROM scripmaster`
  expect(await SqliteService.getDBFromURL()).toBe(true)
  expect(await look('ACC CEM')).toEqual(['ACC EQ NSE', 'ACC BE NSE'])
  const listings = await SqliteService.getScrips('getScripFromInstrumentAndExchange', { sSymbol: 'ACC' })
  expect(listings.map(named)).toEqual(['ACC EQ NSE', 'ACC BE NSE'])
})

test('without a description of the master the load fails; switched off it does nothing', async () => {
  g.sqliteMaster = []
  expect(await SqliteService.getDBFromURL()).toBe(false)
  g.sqliteMode = 'false'
  expect(await SqliteService.getDBFromURL()).toBe(true)
  expect(download).not.toHaveBeenCalled()
})

test('a master that is switched on after the start is brought up to date by the first search', async () => {
  announce('6')
  g.sqliteMode = 'false'
  await SqliteService.getDBFromURL()
  g.sqliteMode = 'true'
  await look('SBIN')
  await vi.waitFor(async () => expect(await build()).toBe('6'), 20_000)
  expect(download).toHaveBeenCalledOnce()
})

test('the index answers by itself too, with what the person typed made harmless', async () => {
  const rows = await SqliteService.searchData('BAJAJ-AUTO"', 0, 25)
  expect(rows).toMatchObject([{ sSymbol: 'BAJAJ-AUTO' }])
  expect(await SqliteService.searchData('..', 0, 25)).toEqual([])
})

test('rows of an exchange file replace the old ones in batches', async () => {
  const { zipSync, strToU8 } = await import('fflate')
  const body = zipSync({ 'NSE_EQ.json': strToU8(JSON.stringify(instruments.slice(0, 25).map(valuesOf))) })
  download.mockResolvedValue({ ...reply, body: new Uint8Array(body) })
  await SqliteService.downloadFile()
  const last = () => LocalStorageService.getItem(c.SCRIP_ONBOARD_STATUS_KEY)
  await vi.waitFor(async () => expect(await last()).toBe(c.SCRIP_FILE_DELETE_SUCCESS))
  expect(await SqliteService.getItems('scripmaster')).toHaveLength(25)

  download.mockResolvedValue({ ...reply, body: new Uint8Array(3) })
  await SqliteService.downloadFile()
  await vi.waitFor(async () => expect(await last()).toBe(c.SCRIP_UNZIP_FAILED))
  expect(await state()).toBe(c.SCRIP_ONBOARD_FAILED)
  expect(await SqliteService.getItems('scripmaster')).toHaveLength(25)
})
