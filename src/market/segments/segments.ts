import { clsConstants as c } from '@/core/constants'

/** An exchange as people see it, with its segments. */
interface Exchange {
  /** The text beside a scrip. */
  text: string
  colour: string
  segments: [id: number, mappedId: number | undefined, gatewayName: string, description: string][]
}

/**
 * Every market segment that the app trades or shows, one row each. Whoever needs to know something about a
 * segment looks it up here.
 *
 * A segment has two numbers. The id is the app's own. The mapped id is the back end's (scrip master, permission
 * masks, watchlists, alerts): one bit each, so that a sum of them is a set of segments. The ranges overlap: a
 * number is one or the other by where it comes from. Requests and replies of the gateway name a segment by text.
 */
// prettier-ignore
const exchanges: Exchange[] = [
  // id, mapped id, gateway's name, description
  { text: c.C_S_NSE_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_NSE_CASH,        c.C_V_MAPPED_NSE_CASH,        c.C_S_NSE_EQ_API,   c.C_S_NSE_EQ_DESC],
    [c.C_V_NSE_DERIVATIVES, c.C_V_MAPPED_NSE_DERIVATIVES, c.C_S_NSE_DERV_API, c.C_S_NSE_DERV_DESC],
  ] },
  { text: c.C_S_BSE_EXCHANGE_TEXT, colour: 'bse', segments: [
    [c.C_V_BSE_CASH,        c.C_V_MAPPED_BSE_CASH,        c.C_S_BSE_EQ_API,   c.C_S_BSE_EQ_DESC],
    [c.C_V_BSE_DERIVATIVES, c.C_V_MAPPED_BSE_DERIVATIVES, c.C_S_BSE_DERV_API, c.C_S_BSE_DERV_DESC],
  ] },
  // Currencies: NSX is NSE's market for them, BSECDX that of BSE.
  { text: c.C_S_NSX_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_NSX_DERIVATIVES, c.C_V_MAPPED_NSX_DERIVATIVES, c.C_S_NSX_DERV_API, c.C_S_NSX_FUTURES_DESC],
    [c.C_V_NSX_SPOT,        c.C_V_MAPPED_NSX_SPOT,        c.C_S_NSX_SPOT_API, c.C_S_NSX_FUTURES_DESC],
  ] },
  { text: c.C_S_BSECDX_EXCHANGE_TEXT, colour: 'bse', segments: [
    [c.C_V_BSECDX_DERIVATIVES, c.C_V_MAPPED_BSECDX_DERIVATIVES, c.C_S_BSECDX_DERV_API, c.C_S_BSECDX_FUTURES_DESC],
    [c.C_V_BSECDX_SPOT,        c.C_V_MAPPED_BSECDX_SPOT,        c.C_S_BSECDX_SPOT_API, c.C_S_BSECDX_FUTURES_DESC],
  ] },
  // Commodities.
  { text: c.C_S_MCX_EXCHANGE_TEXT, colour: 'mcx', segments: [
    [c.C_V_MCX_DERIVATIVES, c.C_V_MAPPED_MCX_DERIVATIVES, c.C_S_MCX_DERV_API, c.C_S_MCX_FUTURES_DESC],
    [c.C_V_MCX_SPOT,        c.C_V_MAPPED_MCX_SPOT,        c.C_S_MCX_SPOT_API, c.C_S_MCX_FUTURES_DESC],
  ] },
  { text: c.C_S_NCDEX_EXCHANGE_TEXT, colour: 'ncdex', segments: [
    [c.C_V_NCDEX_DERIVATIVES, c.C_V_MAPPED_NCDEX_DERIVATIVES, c.C_S_NCDEX_DERV_API, c.C_S_NCDEX_FUTURES_DESC],
    [c.C_V_NCDEX_SPOT,        c.C_V_MAPPED_NCDEX_SPOT,        c.C_S_NCDEX_SPOT_API, c.C_S_NCDEX_FUTURES_DESC],
  ] },
  { text: c.C_S_NSE_COMM_DESC, colour: 'nse comm', segments: [
    [c.C_V_NSECOMM_DERIVATIVES, c.C_V_MAPPED_NSECOMM_DERIVATIVES, c.C_S_NSE_COMM_API, c.C_S_NSE_COMM_DESC],
  ] },
  { text: c.C_S_BSE_COMM_DESC, colour: 'bse comm', segments: [
    [c.C_V_BSECOMM_DERIVATIVES, c.C_V_MAPPED_BSECOMM_DERIVATIVES, c.C_S_BSE_COMM_API, c.C_S_BSE_COMM_DESC],
  ] },
  { text: c.C_S_NSEL_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_NSEL_DERIVATIVES, c.C_V_MAPPED_NSEL_DERIVATIVES, c.C_S_NSEL_SPTCOM_DESC_API, c.C_S_NSEL_SPTCOM_DESC],
    [c.C_V_NSEL_SPOT,        c.C_V_MAPPED_NSEL_SPOT,        '',                         c.C_S_NSEL_SPTCOM_DESC],
  ] },
  // MSX deals in currencies (derivatives, spot) and in shares (cash, F&O).
  { text: c.C_S_MSX_EXCHANGE_TEXT, colour: 'ncdex', segments: [
    [c.C_V_MSX_DERIVATIVES, c.C_V_MAPPED_MSX_DERIVATIVES, c.C_S_MCXSX_CURR_API, c.C_S_MCXSX_FUTURES_DESC],
    [c.C_V_MSX_SPOT,        c.C_V_MAPPED_MSX_SPOT,        c.C_S_MCXSX_SPOT_API, ''],
    [c.C_V_MSX_CASH,        c.C_V_MAPPED_MSX_CASH,        c.C_S_MCXSX_EQ_API,   c.C_S_MCXSX_EQUITIES_DESC],
    [c.C_V_MSX_FAO,         c.C_V_MAPPED_MSX_FAO,         c.C_S_MCXSX_DERV_API, c.C_S_MCXSX_FAO_DESC],
  ] },
  // Offers for sale, public issues and bonds.
  { text: c.C_S_OTSTXT_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_OFS_IPO_BONDS, c.C_V_MAPPED_OFS_IPO_BONDS, c.C_S_NSE_OTS_API, c.C_S_OTSTXT_EXCHANGE_TEXT],
  ] },
  // Exchanges that few brokers serve, or none any more.
  { text: c.C_S_DSE_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_DSE_CASH, c.C_V_MAPPED_DSE_CASH, '', c.C_S_DSE_EQUITIES_DESC],
  ] },
  { text: c.C_S_UCX_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_UCX_DERIVATIVES, c.C_V_MAPPED_UCX_DERIVATIVES, '', c.C_S_NSE_COMM_DESC],
    [c.C_V_UCX_SPOT,        c.C_V_MAPPED_UCX_SPOT,        '', c.C_S_NSE_COMM_DESC],
  ] },
  { text: c.C_S_DGCX_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_DGCX_DERIVATIVES, c.C_V_MAPPED_DGCX_DERIVATIVES, '', c.C_S_DGCX_FUTURES_DESC],
    [c.C_V_DGCX_SPOT,        c.C_V_MAPPED_DGCX_SPOT,        '', c.C_S_DGCX_FUTURES_DESC],
  ] },
  { text: c.C_S_BFX_EXCHANGE_TEXT, colour: 'nse', segments: [
    [c.C_V_BFX_DERIVATIVES, c.C_V_MAPPED_BFX_DERIVATIVES, '', c.C_S_BFX_FUTURES_DESC],
    [c.C_V_BFX_SPOT,        c.C_V_MAPPED_BFX_SPOT,        '', c.C_S_BFX_FUTURES_DESC],
  ] },
  { text: c.C_S_ADX_EXCHANGE_TEXT, colour: 'nse', segments: [[c.C_V_ADX_CASH, c.C_V_MAPPED_ADX_CASH, '', '']] },
  { text: c.C_S_DFM_EXCHANGE_TEXT, colour: 'nse', segments: [[c.C_V_DFM_CASH, c.C_V_MAPPED_DFM_CASH, '', '']] },
  // Segments that are shown without an exchange.
  { text: '', colour: 'nse', segments: [
    [c.C_V_MUTUAL_FUND,      c.C_V_MAPPED_MUTUAL_FUND,      '',                       c.C_S_MUTUAL_FUND],
    [c.C_V_ICEX_DERIVATIVES, c.C_V_MAPPED_ICEX_DERIVATIVES, c.C_S_ICEX_DERV_API,      c.C_S_ICEX_FUTURES_DESC],
    [c.C_V_NMCE_DERIVATIVES, c.C_V_MAPPED_NMCE_DERIVATIVES, '',                       ''],
    [c.C_V_MSX_FIM,          undefined,                     c.C_S_MSX_FIM_API,        c.C_S_MSX_FIM_API],
    [c.C_V_NSECOMM_SPOT,     undefined,                     c.C_S_NSECOMM_SPOT_API,   ''],
    [c.C_V_BSECOMM_SPOT,     undefined,                     c.C_S_BSECOMM_SPOT_API,   ''],
  ] },
  // Position rows that the clearing corporations net across exchanges.
  { text: c.C_S_COMBINED_CASH, colour: 'nse', segments: [[c.C_V_COMBINED_CASH, undefined, '', '']] },
  { text: c.C_S_COMBINED_FNO,  colour: 'nse', segments: [[c.C_V_COMBINED_FNO,  undefined, '', '']] },
  { text: c.C_S_COMBINED_CDS,  colour: 'nse', segments: [[c.C_V_COMBINED_CDS,  undefined, '', '']] },
]

export interface Segment {
  id: number
  /** -1 for a segment that the back end has no bit for. */
  mappedId: number
  /** The text beside a scrip; "" when it shows none. */
  exchange: string
  /** The key of the exchange's colour. */
  colour: string
  /** How requests and replies of the gateway name it; "" when they don't. */
  gatewayName: string
  /** For tabs, choosers and messages. */
  description: string
}

export const segments: readonly Segment[] = exchanges.flatMap(({ text, colour, segments }) =>
  segments.map(([id, mappedId = -1, gatewayName, description]) => ({
    id,
    mappedId,
    exchange: text,
    colour,
    gatewayName,
    description,
  })),
)

/** Where India's exchanges trade shares. Offers for sale have a segment of their own. */
export const shareSegments: readonly number[] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH, c.C_V_MSX_CASH]

const byId = new Map(segments.map((segment) => [segment.id, segment]))
const byMappedId = new Map(
  segments.filter(({ mappedId }) => mappedId > 0).map((segment) => [segment.mappedId, segment]),
)

export const segmentOfId = (id: number) => byId.get(id)
export const segmentOfMappedId = (mappedId: number) => byMappedId.get(mappedId)
