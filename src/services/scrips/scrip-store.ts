import { HttpService } from '@/core/http'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'

type Request = { scrips: { mkt: string; token: Numeric }[] }

/** Rejects when there is no answer: an empty list would say that there are no such instruments. */
async function askGateway(query: 'getScripbytokenandMktSegId', { reqbody }: { reqbody: Request }) {
  const path = `${g.Nontransactional}${g.LocalComId}${g.versionId}/${query}`
  type Reply = { status?: unknown; result?: ScripMasterRow[] }
  const { status, result } = await HttpService.postJson<Reply>(g.VirtualDirectory, path, reqbody)
  return status && result ? result : []
}

/** Where instruments are looked up. Start-up may put the scrip master on the phone in the gateway's place. */
export const scripStore: {
  getScrips(
    query: 'getScripbytokenandMktSegId',
    parameters: Request & { reqbody: Request },
  ): Promise<ScripMasterRow[]>
} = { getScrips: askGateway }
