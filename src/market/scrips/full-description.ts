import { clsConstants as c } from '@/core/constants'
import type { Numeric } from '../figures/numbers'

// Which of the six further parts follow symbol and instrument.
const share = [6, 1, 2]
const future = [1, 3]
const option = [1, 3, 4, 5]

interface Layout {
  segments: number[]
  /** The instruments that `parts` is for; all others have `otherwise`. */
  instruments?: string[]
  parts: number[]
  otherwise?: number[]
}

const layouts: Layout[] = [
  {
    segments: [c.C_V_NSE_CASH, c.C_V_BSE_CASH, c.C_V_MSX_CASH, c.C_V_DSE_CASH, c.C_V_OFS_IPO_BONDS],
    parts: share,
  },
  {
    segments: [c.C_V_NSE_DERIVATIVES, c.C_V_MSX_FAO],
    instruments: [c.C_S_INSTRUMENT_FUTIDX_TEXT, c.C_S_INSTRUMENT_FUTSTK_TEXT, c.C_S_INSTRUMENT_FUTIVX_TEXT],
    parts: future,
    otherwise: option,
  },
  {
    segments: [c.C_V_BSE_DERIVATIVES],
    instruments: [c.C_S_INSTRUMENT_FUTIDX_TEXT, c.C_S_INSTRUMENT_FUTSTK_TEXT],
    parts: future,
    otherwise: option,
  },
  {
    segments: [c.C_V_NSX_DERIVATIVES, c.C_V_BSECDX_DERIVATIVES, c.C_V_MSX_DERIVATIVES],
    instruments: [c.C_S_INSTRUMENT_OPTCUR_TEXT],
    parts: option,
    otherwise: future,
  },
  {
    segments: [
      c.C_V_MCX_DERIVATIVES,
      c.C_V_NCDEX_DERIVATIVES,
      c.C_V_DGCX_DERIVATIVES,
      c.C_V_BFX_DERIVATIVES,
      c.C_V_UCX_DERIVATIVES,
    ],
    instruments: [c.C_S_INSTRUMENT_OPTCOM_TEXT, c.C_S_INSTRUMENT_OPTFUT_TEXT],
    parts: option,
    otherwise: future,
  },
  { segments: [c.C_V_NMCE_DERIVATIVES], parts: future },
  { segments: [c.C_V_NSEL_DERIVATIVES], parts: [1] },
]

const auctions: string[] = [
  c.C_S_INSTRUMENT_AUCBI_TEXT,
  c.C_S_INSTRUMENT_AUCSO_TEXT,
  c.C_S_INSTRUMENT_AUCTBI_TEXT,
  c.C_S_INSTRUMENT_AUCTSI_TEXT,
]

/** Auctions and spot goods have no more than their first part, and a blank behind it. */
const isBrief = (segment: number, layout: Layout, instrument: string) =>
  (segment === c.C_V_MCX_DERIVATIVES && auctions.includes(instrument)) ||
  ((layout.otherwise ?? layout.parts) === future && instrument === c.C_S_INSTRUMENT_NCDEXCOMDTY_TEXT)

/**
 * A scrip described by symbol, instrument and those of six further parts that its kind has, joined by blanks. ""
 * without a segment, nothing for an unknown one.
 */
export function getScripDesc(segment: Numeric, symbol: string, instrument: string, ...parts: string[]) {
  if (['', 'undefined', 'null'].includes(String(segment))) return ''
  const id = Number(segment)
  const layout = layouts.find(({ segments }) => segments.includes(id))
  if (!layout) return undefined
  if (isBrief(id, layout, instrument.trim())) return [symbol, instrument, parts[0], ''].join(' ')
  const isListed = layout.instruments?.includes(instrument) ?? true
  const shown = isListed ? layout.parts : (layout.otherwise ?? layout.parts)
  return [symbol, instrument, ...shown.map((part) => parts[part - 1])].join(' ')
}
