import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import type {
  Announcement,
  CDSResponse,
  HotPursuitRow,
  NewsSector,
  ScripNews,
  SectorNews,
  SectorNewsArticle,
} from '../records'
import { ask, post, read } from './calls'

const plain = { plainBlanks: true }

/** "/exchange/token/count" */
export const getScripNews = read<ScripNews[]>('getScripNews', '*/GetScripWiseNewsData')

/** The scrips that everybody looks at. Here the caller names tenant and version too: "1/v1/10/". */
export const getHotPursuit = (tail: string) =>
  ask('getHotPursuit', () =>
    HttpService.getWithHeaders<CDSResponse<HotPursuitRow[]>>(g.URL_CDSSERVER, `${tail}GetHotPursuitData`),
  )

/** "-/-/" */
export const getSectorList = read<NewsSector[]>('getSectorList', '/*GetSectorList', plain)
/** "sector/page/size/" */
export const getSectorWiseNews = read<SectorNews[]>('getSectorWiseNews', '/*GetSectorWiseNewsData', plain)
/** "number/" */
export const getSectorWiseNewsDetails = read<SectorNewsArticle[]>(
  'getSectorWiseNewsDetails',
  '/*GetSectorWiseNewsDetails',
  plain,
)
/** "/exchange/page/size" */
export const getAnnouncement = read<Announcement[]>('getAnnouncement', '*/GetAnnouncement')

export const getIndianMarketNews = post('getIndianMarketNews', 'GetIndianMktNewsData', plain)
export const getInsuranceNews = post('getInsuranceNews', 'GetInsuranceNews', plain)
export const getNewsDetails = post('getNewsDetails', 'GetNewsDetails', plain)
