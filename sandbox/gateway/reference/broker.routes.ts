/*
 * Answers general questions about the broker and its markets: market status, links, branches,
 * holidays and segment versions. Most answers are put together on the spot from fixed rows, the
 * segment list and the clock. Three routes take something in or start something: cautions go to
 * the shared reports, a profile picture goes to the picture store, and the TPIN request is merely
 * acknowledged. The exported map of statuses is shared with whoever fills it, and is read again at
 * every request.
 */
import { NONTRANSACTIONAL } from '@/core/constants/service-paths'
import { clock, DAY, dayText, indianTime } from '../../clock'
import { pictures } from '../../content/pictures'
import { Refusal } from '../../http/router'
import { prices } from '../../market/prices'
import { segmentList } from '../../market/segments'
import { fieldsOf, open, secured, success } from '../gateway'
import { keep, reports } from '../logging.routes'
import { TENANT } from '../tenant'
import { reference, result } from './reference'

const link = (
  sLinkTitle: string,
  sLinkDescription: string,
  sLinkAddress: string,
  sLinkMode: number | null,
) => ({
  sLinkTitle,
  sLinkDescription,
  sLinkAddress,
  sLinkMode,
})

/**
 * The contact number is one text that may hold several numbers with commas between them. A branch
 * without its own gets the two common ones; Kolkata passes its own.
 */
const branch = (
  city: string,
  address: string,
  pin: string,
  latitude: string,
  longitude: string,
  sContactNumber = '022-00000000,1800-000-0000',
) => ({
  sBranchName: `Zolt Practice ${city}`,
  sCity: city,
  sBranchAddress: address,
  sPincode: pin,
  sContactPerson: 'Branch Manager',
  sContactNumber,
  sLatitude: latitude,
  sLongitude: longitude,
})

/** Sundays are none of them: everybody knows those. */
const holidays: readonly [date: string, name: string][] = [
  ['01-26', 'Republic Day'],
  ['05-01', 'Maharashtra Day'],
  ['08-15', 'Independence Day'],
  ['10-02', 'Gandhi Jayanti'],
  ['12-25', 'Christmas'],
]

/** What tests want the list of markets to say, whatever the markets do. */
export const shownStatuses = new Map<string, string>()

/**
 * In the market status, an entry in shownStatuses wins over the real state, which is AMO for a
 * halted segment and OPEN otherwise; segments whose api name ends in SPOT are left out. The
 * segment version is yesterday's date with dots, so it changes once a day for all segments
 * together.
 */
export const routes = [
  reference('GET', 'v1/marketStatus', () => ({
    status: 'SUCCESS',
    data: segmentList
      .filter(({ api }) => !/SPOT$/.test(api))
      .map(({ id, api }) => ({
        exchangeSegment: api,
        marketStatus: shownStatuses.get(api) ?? (prices.isHalted(id) ? 'AMO' : 'OPEN'),
      })),
  })),
  reference('GET', 'v1/getExchangeLinks', ({ headers }) =>
    result([
      link(
        'Market hours',
        'When the practice market is open',
        `http://${headers.host ?? 'localhost'}/pages/guide`,
        null,
      ),
      link('Practice for Android', 'The app in the store', 'practice.example.app', 2),
      link('Practice for iOS', 'The app in the store', '0000000000', 3),
      link('Practice Charts', 'Another app in the store', 'practice.example.charts', 1),
      link('Old website', 'Not shown any more', `http://${headers.host ?? 'localhost'}/pages/about`, 0),
    ]),
  ),
  reference('GET', 'v1/getBranchDetails', () =>
    result([
      branch('Mumbai', '14 Harbour Street, Fort', '400001', '18.9322', '72.8342'),
      branch('Pune', '3 Hill Street, Camp', '411001', '18.5158', '73.8772'),
      branch('Bengaluru', '21 Lake View Road', '560001', '12.9763', '77.5929'),
      branch('Kolkata', '9 Station Road', '700016', '22.5535', '88.3515', '033-00000000'),
    ]),
  ),
  open('GET', `${NONTRANSACTIONAL}v1/getNonBusinessDays`, () => {
    // This year and the next, so that a client asking in December also learns of 26 January. With
    // five holidays that makes ten rows, in order of date.
    const { year } = indianTime()
    return result(
      [year, year + 1].flatMap((one) =>
        holidays.map(([date, sDateDescription]) => ({
          dtNonBusinessDate: `${one}-${date}T00:00:00`,
          sDateDescription,
        })),
      ),
    )
  }),
  secured('GET', `${NONTRANSACTIONAL}v1/segmentVersion`, () =>
    success(
      segmentList
        .filter(({ api }) => /EQ|FO|CUR|COMM/.test(api))
        .map(({ api }) => ({
          sSegmentName: api.replace('_', ' '),
          sVersionNo: dayText(clock.now() - DAY).replaceAll('-', '.'),
        })),
    ),
  ),
  secured('POST', `${NONTRANSACTIONAL}v1/setCautionaryMsgDetails`, ({ body }) => {
    // The list is shared and bounded: keep drops the oldest entries beyond its limit.
    keep(reports.cautions, fieldsOf(body))
    return success()
  }),
  secured('POST', `${NONTRANSACTIONAL}${TENANT}/v1/generateTPIN`, () =>
    success(undefined, { message: 'The TPIN is sent to your mobile' }),
  ),
  secured('POST', `${NONTRANSACTIONAL}${TENANT}/v2/uploadProfilePicture`, async ({ bytes, headers }) => {
    // Response does the parsing of the multipart form. It needs the original content type, because
    // the boundary between the parts stands in it. A body that is no form gives undefined here
    // instead of an error, and so ends in the same refusal as a missing picture.
    const form = await new Response(new Uint8Array(bytes), {
      headers: { 'content-type': headers['content-type'] ?? '' },
    })
      .formData()
      .catch(() => undefined)
    const file = form?.get('file')
    // A form field can also be plain text, which is no Blob and is not kept.
    const filePath =
      file instanceof Blob ? pictures.keep(new Uint8Array(await file.arrayBuffer())) : undefined
    if (!filePath) throw new Refusal(400, 'This is no picture')
    return { status: 1, result: { filePath } }
  }),
]
