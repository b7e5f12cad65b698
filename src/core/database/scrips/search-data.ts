import type { ScripMasterRow } from '@/core/records'
import { openDatabase, scripDB } from '../connections'
import { getTableInfo } from '../tables'
import { indexOf } from './index-script'
import { indexQuery } from './search-text'

/** A page of what the index finds, by the server's own statement and unsorted. Returns the error when it fails. */
export async function searchData(text: string, offset: number, count: number) {
  const query = indexQuery(text)
  if (!query) return []
  try {
    const info = getTableInfo('scripmaster')
    const database = await openDatabase(scripDB)
    const sql = `${String(info.select)} WHERE ${indexOf(info).name} MATCH ? LIMIT ? OFFSET ?`
    return await database.query<ScripMasterRow>(sql, [query, count, offset])
  } catch (error) {
    console.error('searchData Failed: ', error)
    return error
  }
}
