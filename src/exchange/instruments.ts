import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import type { RuleSet } from './exchanges'

export const {
  C_S_INSTRUMENT_EQUITIES_TEXT: EQUITIES,
  C_S_INSTRUMENT_FUTIDX_TEXT: FUTIDX,
  C_S_INSTRUMENT_FUTIVX_TEXT: FUTIVX,
  C_S_INSTRUMENT_FUTSTK_TEXT: FUTSTK,
  C_S_INSTRUMENT_OPTIDX_TEXT: OPTIDX,
  C_S_INSTRUMENT_OPTSTK_TEXT: OPTSTK,
  C_S_INSTRUMENT_FUTCUR_TEXT: FUTCUR,
  C_S_INSTRUMENT_FUTINT_TEXT: FUTINT,
  C_S_INSTRUMENT_FUTIRC_TEXT: FUTIRC,
  C_S_INSTRUMENT_FUTIRD_TEXT: FUTIRD,
  C_S_INSTRUMENT_FUTIRF_TEXT: FUTIRF,
  C_S_INSTRUMENT_FUTIRT_TEXT: FUTIRT,
  C_S_INSTRUMENT_OPTCUR_TEXT: OPTCUR,
  C_S_INSTRUMENT_CUR_TEXT: CUR,
  C_S_INSTRUMENT_INDEX_TEXT: INDEX,
  C_S_INSTRUMENT_UNDCUR_TEXT: UNDCUR,
  C_S_INSTRUMENT_UNDIRD_TEXT: UNDIRD,
  C_S_INSTRUMENT_UNDIRT_TEXT: UNDIRT,
  C_S_INSTRUMENT_FUTCOM_TEXT: FUTCOM,
  C_S_INSTRUMENT_OPTFUT_TEXT: OPTFUT,
  C_S_INSTRUMENT_FUTSPT_TEXT: FUTSPT,
  C_S_INSTRUMENT_MCXFUTSPT_TEXT: MCXFUTSPT,
  C_S_INSTRUMENT_NCDEXSPOT_TEXT: NCDEXSPOT,
  C_S_INSTRUMENT_NCDEXCOMDTY_TEXT: NCDEXCOMDTY,
  C_S_INSTRUMENT_NSELSPTCOM_TEXT: NSELSPTCOM,
  C_S_INSTRUMENT_AUCBI_TEXT: AUCBI,
  C_S_INSTRUMENT_AUCSO_TEXT: AUCSO,
  C_S_INSTRUMENT_AUCTBI_TEXT: AUCTBI,
  C_S_INSTRUMENT_AUCTSI_TEXT: AUCTSI,
} = c

/** Buy-in and sell-out auctions of the commodity exchanges. */
export const auctions: readonly string[] = [AUCTSI, AUCBI, AUCSO, AUCTBI]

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

const instrumentsIn = (list: Market[]) => list.flatMap(([, instruments]) => instruments).filter(isListed)

export const tradedInstruments = (rules: RuleSet) => instrumentsIn(markets[rules].traded)

export function allInstruments(rules: RuleSet) {
  const { traded, spot } = markets[rules]
  return instrumentsIn(spot ? [...traded, spot] : traded)
}

/** The segments in which orders are placed. */
export const tradedSegments = (rules: RuleSet) => markets[rules].traded.map(([segment]) => segment)
