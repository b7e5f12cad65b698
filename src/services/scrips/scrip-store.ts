import { SqliteService, type ScripRequest } from '@/core/database'
import type { ScripMasterRow } from '@/core/records'

type Request = ScripRequest & Required<Pick<ScripRequest, 'scrips'>>

/** Lists, holdings and events look their instruments up where searches do: on the phone, while it can answer. */
export const scripStore = {
  getScrips: (query: 'getScripbytokenandMktSegId', request: Request): Promise<ScripMasterRow[]> =>
    SqliteService.getScrips(query, request),
}
