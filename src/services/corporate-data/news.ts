import { HttpService } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { CDSResponse } from '../records'
import * as kinds from '../records/companies/news'
import { anyRows, ask, post, read, readResult } from './calls'

const plain = { plainBlanks: true }

/** "/exchange/token/count" */
export const getScripNews = read('getScripNews', '*/GetScripWiseNewsData', { result: rows(kinds.scripNews) })

/** The scrips that everybody looks at. Here the caller names tenant and version too: "1/v1/10/". */
export const getHotPursuit = (tail: string) =>
  ask('getHotPursuit', async () =>
    readResult(
      await HttpService.getWithHeaders<CDSResponse>(g.URL_CDSSERVER, `${tail}GetHotPursuitData`),
      rows(kinds.hotPursuitRow),
    ),
  )

/** "-/-/" */
export const getSectorList = read('getSectorList', '/*GetSectorList', {
  result: rows(kinds.newsSector),
  ...plain,
})
/** "sector/page/size/" */
export const getSectorWiseNews = read('getSectorWiseNews', '/*GetSectorWiseNewsData', {
  result: rows(kinds.sectorNews),
  ...plain,
})
/** "number/" */
export const getSectorWiseNewsDetails = read('getSectorWiseNewsDetails', '/*GetSectorWiseNewsDetails', {
  result: rows(kinds.sectorNewsArticle),
  ...plain,
})
/** "/exchange/page/size" */
export const getAnnouncement = read('getAnnouncement', '*/GetAnnouncement', {
  result: rows(kinds.announcement),
})

export const getIndianMarketNews = post('getIndianMarketNews', 'GetIndianMktNewsData', {
  result: anyRows,
  ...plain,
})
export const getInsuranceNews = post('getInsuranceNews', 'GetInsuranceNews', { result: anyRows, ...plain })
export const getNewsDetails = post('getNewsDetails', 'GetNewsDetails', { result: anyRows, ...plain })
