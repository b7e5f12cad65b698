import { openDatabase, scripDB } from './connections'
import { quoted } from './tables'

interface RowCount {
  doc_count: number
}
export type SegmentCount = RowCount & { ExchangeSegment: string }
export type MirrorCounts = Record<'appinfo' | 'msginfos' | 'userpref' | 'watchlist', RowCount[]>

/** Row counts for the diagnostics screen: "SWD" the instruments by exchange, "APPSYNC" the mirror's tables. */
export function getSqliteMetrics(kind: 'SWD'): Promise<SegmentCount[] | undefined>
export function getSqliteMetrics(kind: 'APPSYNC'): Promise<MirrorCounts | undefined>
export function getSqliteMetrics(kind: string): Promise<SegmentCount[] | MirrorCounts | undefined>
export async function getSqliteMetrics(kind: string) {
  const begin = Date.now()
  try {
    if (kind === 'SWD') return await scripsBySegment()
    if (kind === 'APPSYNC') return await mirrorCounts()
    return []
  } catch (error) {
    console.error(error, 'ERR')
  } finally {
    console.warn('EXCUTION TIME: ', Date.now() - begin, ' ms')
  }
}

async function scripsBySegment() {
  const database = await openDatabase(scripDB)
  return database.query<SegmentCount>(
    'SELECT ExchangeSegment, COUNT(*) AS doc_count FROM scripmaster GROUP BY ExchangeSegment',
  )
}

async function mirrorCounts(): Promise<MirrorCounts> {
  const database = await openDatabase()
  const count = (table: string) =>
    database.query<RowCount>(`SELECT COUNT(*) AS doc_count FROM ${quoted(table)}`)
  return {
    appinfo: await count('appinfos'),
    msginfos: await count('msginfos'),
    userpref: await count('userpref'),
    watchlist: await count('watchlist'),
  }
}
