/*
 * Ties together, for each market, the numbers and names by which different parts of the program
 * know it, taken from three modules of constants. The segments object is the one source:
 * segmentList and segmentByApi are derived from it, so a new entry reaches both by itself. The
 * spotSegment map is written by hand, and a new derivatives market has no spot segment until it is
 * added there. Callers pass these records on whole and pick the field they need, such as the mask
 * in search.ts.
 */
import * as names from '@/core/constants/market/exchange-names'
import * as masks from '@/core/constants/market/mapped-segments'
import * as ids from '@/core/constants/market/segments'

/**
 * One record per segment, not per exchange: nse and nseFo both carry the exchange NSE, so that
 * field cannot serve as a key. The api name can, and it has to be unique, because in segmentByApi
 * a later entry with the same name would replace the earlier one.
 */
export interface Segment {
  /**
   * Compared as a whole and used as a map key, as in spotSegment and in the markets of
   * universe.ts. Tests with & need the mask instead.
   */
  id: number
  /** The same segment as a bit of a permission mask. */
  mask: number
  /** Its name in the gateway's requests. */
  api: string
  /** The exchange as the scrip master writes it. */
  exchange: string
  /** What a price in rupees is multiplied with on the wire. */
  locator: number
}

/**
 * The default locator of 100 turns 24.35 rupees into 2435. Currency segments need finer steps:
 * with 10_000_000 a price of 83.25 becomes 832500000. A segment that leaves the last argument out
 * gets two decimals, so any market with finer prices must name its own.
 */
const segment = (id: number, mask: number, api: string, exchange: string, locator = 100): Segment => ({
  id,
  mask,
  api,
  exchange,
  locator,
})

/** The markets in which this broker deals, or whose prices it shows. */
export const segments = {
  nse: segment(ids.C_V_NSE_CASH, masks.C_V_MAPPED_NSE_CASH, names.C_S_NSE_EQ_API, 'NSE'),
  nseFo: segment(ids.C_V_NSE_DERIVATIVES, masks.C_V_MAPPED_NSE_DERIVATIVES, names.C_S_NSE_DERV_API, 'NSE'),
  bse: segment(ids.C_V_BSE_CASH, masks.C_V_MAPPED_BSE_CASH, names.C_S_BSE_EQ_API, 'BSE'),
  bseFo: segment(ids.C_V_BSE_DERIVATIVES, masks.C_V_MAPPED_BSE_DERIVATIVES, names.C_S_BSE_DERV_API, 'BSE'),
  mcx: segment(ids.C_V_MCX_DERIVATIVES, masks.C_V_MAPPED_MCX_DERIVATIVES, names.C_S_MCX_DERV_API, 'MCX'),
  mcxSpot: segment(ids.C_V_MCX_SPOT, masks.C_V_MAPPED_MCX_SPOT, names.C_S_MCX_SPOT_API, 'MCX'),
  ncdex: segment(
    ids.C_V_NCDEX_DERIVATIVES,
    masks.C_V_MAPPED_NCDEX_DERIVATIVES,
    names.C_S_NCDEX_DERV_API,
    'NCDEX',
  ),
  ncdexSpot: segment(ids.C_V_NCDEX_SPOT, masks.C_V_MAPPED_NCDEX_SPOT, names.C_S_NCDEX_SPOT_API, 'NCDEX'),
  nseCurrency: segment(
    ids.C_V_NSX_DERIVATIVES,
    masks.C_V_MAPPED_NSX_DERIVATIVES,
    names.C_S_NSX_DERV_API,
    'NSECDS',
    10_000_000,
  ),
  nseCurrencySpot: segment(
    ids.C_V_NSX_SPOT,
    masks.C_V_MAPPED_NSX_SPOT,
    names.C_S_NSX_SPOT_API,
    'NSECDS',
    10_000_000,
  ),
  bseCurrency: segment(
    ids.C_V_BSECDX_DERIVATIVES,
    masks.C_V_MAPPED_BSECDX_DERIVATIVES,
    names.C_S_BSECDX_DERV_API,
    'BSECDX',
    10_000_000,
  ),
  bseCurrencySpot: segment(
    ids.C_V_BSECDX_SPOT,
    masks.C_V_MAPPED_BSECDX_SPOT,
    names.C_S_BSECDX_SPOT_API,
    'BSECDX',
    10_000_000,
  ),
  msxCurrency: segment(
    ids.C_V_MSX_DERIVATIVES,
    masks.C_V_MAPPED_MSX_DERIVATIVES,
    names.C_S_MCXSX_CURR_API,
    'MSX',
    10_000,
  ),
  msxSpot: segment(ids.C_V_MSX_SPOT, masks.C_V_MAPPED_MSX_SPOT, names.C_S_MCXSX_SPOT_API, 'MSX', 10_000),
  msx: segment(ids.C_V_MSX_CASH, masks.C_V_MAPPED_MSX_CASH, names.C_S_MCXSX_EQ_API, 'MSX'),
  msxFo: segment(ids.C_V_MSX_FAO, masks.C_V_MAPPED_MSX_FAO, names.C_S_MCXSX_DERV_API, 'MSX'),
  nseCommodity: segment(
    ids.C_V_NSECOMM_DERIVATIVES,
    masks.C_V_MAPPED_NSECOMM_DERIVATIVES,
    names.C_S_NSE_COMM_API,
    'NSECOMM',
  ),
  bseCommodity: segment(
    ids.C_V_BSECOMM_DERIVATIVES,
    masks.C_V_MAPPED_BSECOMM_DERIVATIVES,
    names.C_S_BSE_COMM_API,
    'BSECOMM',
  ),
  nsel: segment(
    ids.C_V_NSEL_DERIVATIVES,
    masks.C_V_MAPPED_NSEL_DERIVATIVES,
    names.C_S_NSEL_SPTCOM_DESC_API,
    'NSEL',
  ),
  icex: segment(ids.C_V_ICEX_DERIVATIVES, masks.C_V_MAPPED_ICEX_DERIVATIVES, names.C_S_ICEX_DERV_API, 'ICEX'),
  nmce: segment(ids.C_V_NMCE_DERIVATIVES, masks.C_V_MAPPED_NMCE_DERIVATIVES, names.C_S_NMCE_FAO, 'NMCE'),
  offers: segment(ids.C_V_OFS_IPO_BONDS, masks.C_V_MAPPED_OFS_IPO_BONDS, names.C_S_NSE_OTS_API, 'NSE-OTS'),
} as const satisfies Record<string, Segment>

/**
 * Keeps the order in which the segments are written above and holds the same objects, not copies,
 * so a comparison by identity such as segment === segments.mcxSpot works for members of this list
 * too.
 */
export const segmentList: readonly Segment[] = Object.values(segments)

/** By the name in the gateway's requests. */
export const segmentByApi = new Map(segmentList.map((segment) => [segment.api, segment]))

/** Where the underlying of a contract is quoted. */
export const spotSegment = new Map<number, Segment>([
  [segments.nseFo.id, segments.nse],
  [segments.bseFo.id, segments.bse],
  [segments.msxFo.id, segments.msx],
  [segments.mcx.id, segments.mcxSpot],
  [segments.ncdex.id, segments.ncdexSpot],
  [segments.nseCurrency.id, segments.nseCurrencySpot],
  [segments.bseCurrency.id, segments.bseCurrencySpot],
  [segments.msxCurrency.id, segments.msxSpot],
  [segments.nseCommodity.id, segments.mcxSpot],
  [segments.bseCommodity.id, segments.mcxSpot],
])
