import type { HttpService } from '@/core/http'
import type { ScripMasterRow } from '@/core/records'
import { faults } from '@/core/screen/guard'
import { g } from '@/core/state'
import type { Numeric } from '../figures/numbers'

/** Callers get a text for the user; what happened goes to the log. */
function unavailable(method: string, error: unknown): never {
  faults.report({ cls: 'clsTradingMethod', method, error })
  throw 'Unable to fetch data.'
}

/** The scrip master's row of an instrument, from the gateway. */
export async function getScripInfo(
  segment: Numeric,
  token: Numeric,
  http: Pick<typeof HttpService, 'getJson'>,
) {
  const path = `${g.Nontransactional}${g.LocalComId}v1/getScrip/${segment}/${token}/${g.User.SITemplateId}`
  try {
    return await http.getJson(g.VirtualDirectory, path)
  } catch (error) {
    return unavailable('getScripInfo', error)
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
  } catch (error) {
    return unavailable('getScripInfoElasticSearch', error)
  }
}
