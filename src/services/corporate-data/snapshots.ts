import { HttpService } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import { build } from '@/core/state/build'
import type { CDSRequestPair, CDSResponse, IndexRequest, QuoteRequest, SnapshotRow } from '../records'
import { snapshotRow } from '../records/snapshots'
import { anyRows, ask, noData, oops, readResult, tenantBase } from './calls'

/** Quotes as they are now, for who has no broadcast. The reply comes with its request. */
const snapshot =
  <Request extends QuoteRequest>(method: string, serverMethod: string) =>
  async (req: Request): Promise<CDSRequestPair<Request, SnapshotRow[]>> => {
    if (!req.scrips?.length) throw req.scrips ? 'Unable to fetch data for blank scrips.' : noData
    const post = async () =>
      readResult(
        await HttpService.postWithHeadersCDS<CDSResponse>(tenantBase(), serverMethod, req),
        rows(snapshotRow),
      )
    return { req, resp: await ask(method, post) }
  }

export const getCdsBroadcast = snapshot<QuoteRequest>('getCdsBroadcast', '/GetQuoteDetails')
export const getindexBroadcast = snapshot<IndexRequest>('getindexBroadcast', '/GetIndexDetails')

export const getAuthToken = (userId: string, requestToken: string) => {
  const jData = {
    UserID: userId,
    TenantAuthKey: build.corporateDataKey,
    RequestToken: requestToken,
    UDID: '',
  }
  const request = { parameters: { jData, jProviderCode: 'CMOT' } }
  const post = async () =>
    readResult(
      await HttpService.postWithHeaders<CDSResponse>(g.URL_CDSSERVER, 'Authenticate', request),
      anyRows,
    )
  return ask('getAuthToken', post, { failure: oops })
}

export const getAboutUsData = () =>
  ask('getAboutUsData', () => HttpService.get(g.VirtualDirectory, 'Files/Abouts.txt'))
