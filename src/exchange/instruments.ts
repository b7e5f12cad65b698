/*
 * Holds the instrument names that the exchange rules share, and the table that says in which
 * segment of an exchange each instrument belongs. The exported functions take a rule set and read
 * that one table, so an instrument or segment is added there and reaches them all. Traded segments
 * and the spot market are kept apart, because orders and session states concern the traded ones
 * alone, while the lookup of segments by instrument covers both.
 */
import { clsConstants as c } from '@/core/constants'
import {
  C_S_INSTRUMENT_AUCBI_TEXT as AUCBI,
  C_S_INSTRUMENT_AUCSO_TEXT as AUCSO,
  C_S_INSTRUMENT_AUCTBI_TEXT as AUCTBI,
  C_S_INSTRUMENT_AUCTSI_TEXT as AUCTSI,
  C_S_INSTRUMENT_CUR_TEXT as CUR,
  C_S_INSTRUMENT_EQUITIES_TEXT as EQUITIES,
  C_S_INSTRUMENT_FUTCOM_TEXT as FUTCOM,
  C_S_INSTRUMENT_FUTCUR_TEXT as FUTCUR,
  C_S_INSTRUMENT_FUTIDX_TEXT as FUTIDX,
  C_S_INSTRUMENT_FUTINT_TEXT as FUTINT,
  C_S_INSTRUMENT_FUTIRC_TEXT as FUTIRC,
  C_S_INSTRUMENT_FUTIRD_TEXT as FUTIRD,
  C_S_INSTRUMENT_FUTIRF_TEXT as FUTIRF,
  C_S_INSTRUMENT_FUTIRT_TEXT as FUTIRT,
  C_S_INSTRUMENT_FUTIVX_TEXT as FUTIVX,
  C_S_INSTRUMENT_FUTSPT_TEXT as FUTSPT,
  C_S_INSTRUMENT_FUTSTK_TEXT as FUTSTK,
  C_S_INSTRUMENT_INDEX_TEXT as INDEX,
  C_S_INSTRUMENT_MCXFUTSPT_TEXT as MCXFUTSPT,
  C_S_INSTRUMENT_NCDEXCOMDTY_TEXT as NCDEXCOMDTY,
  C_S_INSTRUMENT_NCDEXSPOT_TEXT as NCDEXSPOT,
  C_S_INSTRUMENT_NSELSPTCOM_TEXT as NSELSPTCOM,
  C_S_INSTRUMENT_OPTCUR_TEXT as OPTCUR,
  C_S_INSTRUMENT_OPTFUT_TEXT as OPTFUT,
  C_S_INSTRUMENT_OPTIDX_TEXT as OPTIDX,
  C_S_INSTRUMENT_OPTSTK_TEXT as OPTSTK,
  C_S_INSTRUMENT_UNDCUR_TEXT as UNDCUR,
  C_S_INSTRUMENT_UNDIRD_TEXT as UNDIRD,
  C_S_INSTRUMENT_UNDIRT_TEXT as UNDIRT,
} from '@/core/constants/market/instruments'
import { settings } from '@/core/settings'
import type { RuleSet } from './exchanges'

/**
 * Other files use these short names, so a new instrument has to be added to the import above and
 * to this list before a table elsewhere can name it.
 */
export {
  EQUITIES,
  FUTIDX,
  FUTIVX,
  FUTSTK,
  OPTIDX,
  OPTSTK,
  FUTCUR,
  FUTINT,
  FUTIRC,
  FUTIRD,
  FUTIRF,
  FUTIRT,
  OPTCUR,
  CUR,
  INDEX,
  UNDCUR,
  UNDIRD,
  UNDIRT,
  FUTCOM,
  OPTFUT,
  FUTSPT,
  MCXFUTSPT,
  NCDEXSPOT,
  NCDEXCOMDTY,
  NSELSPTCOM,
  AUCBI,
  AUCSO,
  AUCTBI,
  AUCTSI,
}

/** Buy-in and sell-out auctions of the commodity exchanges. */
export const auctions: readonly string[] = [AUCTSI, AUCBI, AUCSO, AUCTBI]

/**
 * Within one exchange an instrument stands under a single segment, which keeps the lookup by
 * instrument unambiguous. Across exchanges it may repeat: EQUITIES is in C_V_NSE_CASH for clsNSE
 * and in C_V_BSE_CASH for clsBSE.
 */
type Market = [segment: number, instruments: readonly string[]]

/** What is traded where, and at last the spot markets, which only show prices. */
// prettier-ignore
const markets: Record<RuleSet, { traded: Market[]; spot?: Market }> = {
  clsNSE: { traded: [
    [c.C_V_NSE_CASH,        [EQUITIES]],
    [c.C_V_NSE_DERIVATIVES, [FUTIDX, FUTIVX, FUTSTK, OPTIDX, OPTSTK]],
  ] },
  clsBSE: { traded: [
    [c.C_V_BSE_CASH,        [EQUITIES]],
    [c.C_V_BSE_DERIVATIVES, [FUTIDX, FUTSTK, OPTIDX, OPTSTK]],
  ] },
  clsMCX: {
    traded: [[c.C_V_MCX_DERIVATIVES, [FUTCOM, OPTFUT, ...auctions]]],
    spot: [c.C_V_MCX_SPOT, [FUTSPT, MCXFUTSPT]],
  },
  clsNCDEX: {
    traded: [[c.C_V_NCDEX_DERIVATIVES, [FUTCOM, OPTFUT, NCDEXCOMDTY, FUTIDX]]],
    spot: [c.C_V_NCDEX_SPOT, [FUTSPT, NCDEXSPOT]],
  },
  clsNSEL: {
    traded: [[c.C_V_NSEL_DERIVATIVES, [NSELSPTCOM, ...auctions, FUTCOM]]],
    spot: [c.C_V_NSEL_SPOT, [MCXFUTSPT]],
  },
  clsMCXSX: {
    traded: [
      [c.C_V_MSX_DERIVATIVES, [FUTCUR, FUTINT, FUTIRF, OPTCUR]],
      [c.C_V_MSX_CASH,        [EQUITIES]],
      [c.C_V_MSX_FAO,         [FUTIDX, FUTSTK, OPTIDX, OPTSTK]],
    ],
    spot: [c.C_V_MSX_SPOT, [CUR]],
  },
  // Options are those of the commodity markets of NSE and BSE.
  clsNMCE: { traded: [[c.C_V_NMCE_DERIVATIVES, [FUTCOM, OPTFUT]]] },
  clsNSX: {
    traded: [[c.C_V_NSX_DERIVATIVES, [FUTCUR, FUTIRD, FUTIRT, FUTIRC, OPTCUR]]],
    spot: [c.C_V_NSX_SPOT, [INDEX, UNDCUR, UNDIRD, UNDIRT]],
  },
  clsBSECDX: {
    traded: [[c.C_V_BSECDX_DERIVATIVES, [FUTCUR, FUTIRD, FUTIRT, OPTCUR]]],
    spot: [c.C_V_BSECDX_SPOT, [CUR]],
  },
  clsNSEOTS: { traded: [[c.C_V_OFS_IPO_BONDS, [EQUITIES]]] },
  clsICEX: { traded: [[c.C_V_ICEX_DERIVATIVES, [FUTCOM, OPTFUT, ...auctions]]] },
}

/** Not every back office knows futures on the volatility index. */
const isListed = (instrument: string) => instrument !== FUTIVX || settings.nseVolatilityFutures

/**
 * Keeps the sequence of the table and builds a new list on each call, so the setting for FUTIVX is
 * read anew. With it off, clsNSE gives EQUITIES, FUTIDX, FUTSTK, OPTIDX and OPTSTK.
 */
export const tradedInstruments = (rules: RuleSet) =>
  markets[rules].traded.flatMap(([, instruments]) => instruments).filter(isListed)

/** Every instrument of an exchange, with its segment. */
export function segmentsByInstrument(rules: RuleSet) {
  // The spot market, where there is one, comes after the traded segments, and the pairs are turned
  // round to put the instrument first. For clsBSECDX that gives four pairs with
  // C_V_BSECDX_DERIVATIVES, then CUR with C_V_BSECDX_SPOT.
  const { traded, spot } = markets[rules]
  return (spot ? [...traded, spot] : traded).flatMap(([segment, instruments]) =>
    instruments.filter(isListed).map((instrument) => [instrument, segment] as const),
  )
}

/** Of the spot markets only that of NCDEX has a decimal locator of its own. */
export const decimalLocators = (rules: RuleSet) =>
  [...tradedSegments(rules), ...(rules === 'clsNCDEX' ? [c.C_V_NCDEX_SPOT] : [])].map(
    (segment) =>
      [
        segment,
        finePrices.includes(segment) ? c.C_V_CURRENCY_DECIMALLOCATOR : c.C_V_NORMAL_DECIMALLOCATOR,
      ] as const,
  )
/**
 * Segments whose prices use the currency locator; one that is not listed falls back to the normal
 * locator. For clsMCXSX the derivatives and C_V_MSX_FAO get the currency one, C_V_MSX_CASH the
 * normal one. The list may stand below `decimalLocators` because it is read when that is called,
 * not when it is defined; a call while this module is still loading would throw.
 */
const finePrices: number[] = [
  c.C_V_NSX_DERIVATIVES,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_MSX_DERIVATIVES,
  c.C_V_MSX_FAO,
]

/** The segments in which orders are placed. */
export const tradedSegments = (rules: RuleSet) => markets[rules].traded.map(([segment]) => segment)
