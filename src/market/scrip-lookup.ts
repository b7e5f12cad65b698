import type { HttpService } from '@/core/http'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import type { Numeric } from './numbers'

const failure = 'Unable to fetch data.'

/** The scrip master's row of an instrument, from the gateway. */
export async function getScripInfo(
  segment: Numeric,
  token: Numeric,
  http: Pick<typeof HttpService, 'getJson'>,
) {
  const path = `${g.Nontransactional}${g.LocalComId}v1/getScrip/${segment}/${token}/${g.User.SITemplateId}`
  try {
    return await http.getJson(g.VirtualDirectory, path)
  } catch {
    throw failure
  }
}

/** Instruments by the gateway's name of their segment and their token. */
export interface ScripRequest {
  scrips: { mkt: string; token: Numeric }[]
}

interface ScripStore {
  getScrips(
    query: 'getScripbytokenandMktSegId',
    parameters: ScripRequest & { reqbody: ScripRequest },
  ): Promise<ScripMasterRow[]>
}

/** The scrip master's rows of instruments, in the order of the request. The store itself knows where to ask. */
export async function getScripInfoElasticSearch(request: ScripRequest, _http: unknown, store: ScripStore) {
  try {
    const result = await store.getScrips('getScripbytokenandMktSegId', {
      scrips: request.scrips,
      reqbody: request,
    })
    return { status: true as const, result }
  } catch {
    throw failure
  }
}
