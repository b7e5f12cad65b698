import { clsConstants as c } from '@/core/constants'
import { segmentOfId } from '@/market/segments/segments'

/** The sets of order rules. Two exchanges may share one. */
export type RuleSet =
  | 'clsNSE'
  | 'clsBSE'
  | 'clsMCX'
  | 'clsNCDEX'
  | 'clsNSEL'
  | 'clsMCXSX'
  | 'clsNMCE'
  | 'clsNSX'
  | 'clsBSECDX'
  | 'clsNSEOTS'
  | 'clsICEX'

type Kind = 'cash' | 'derivatives' | 'spot'

export interface Segment {
  id: number
  kind: Kind
  /** Under which lists of segments show it; the commodity segments of NSE and BSE are in none. */
  name: string
  /** Whoever sees the prices of these derivatives also sees those of the market beneath them. */
  beneath?: number
}

export interface Exchange {
  text: string
  /** Without rules there are no order tickets for an exchange. */
  rules?: RuleSet
  segments: Segment[]
}

type Row = [id: number, kind: Kind, name: string, beneath?: number]

const exchange = (text: string, rules: RuleSet | undefined, ...rows: Row[]): Exchange => ({
  text,
  rules,
  segments: rows.map(([id, kind, name, beneath]) => ({ id, kind, name, beneath })),
})

/**
 * The exchanges in the order in which they are offered, with the segments in which a client may or may not trade.
 * A segment that is missing here is refused to nobody.
 */
// prettier-ignore
export const exchanges: readonly Exchange[] = [
  exchange(c.C_S_NSE_EXCHANGE_TEXT, 'clsNSE',
    [c.C_V_NSE_CASH,        'cash',        c.C_S_NSE_EQ],
    [c.C_V_NSE_DERIVATIVES, 'derivatives', c.C_S_NSE_FAO, c.C_V_NSE_CASH]),
  exchange(c.C_S_BSE_EXCHANGE_TEXT, 'clsBSE',
    [c.C_V_BSE_CASH,        'cash',        c.C_S_BSE_EQ],
    [c.C_V_BSE_DERIVATIVES, 'derivatives', c.C_S_BSE_FAO, c.C_V_BSE_CASH]),
  exchange(c.C_S_MCX_EXCHANGE_TEXT, 'clsMCX',
    [c.C_V_MCX_DERIVATIVES, 'derivatives', c.C_S_MCX_FAO, c.C_V_MCX_SPOT],
    [c.C_V_MCX_SPOT,        'spot',        '']),
  exchange(c.C_S_NCDEX_EXCHANGE_TEXT, 'clsNCDEX',
    [c.C_V_NCDEX_DERIVATIVES, 'derivatives', c.C_S_NCDEX_FAO, c.C_V_NCDEX_SPOT],
    [c.C_V_NCDEX_SPOT,        'spot',        '']),
  exchange(c.C_S_NSEL_EXCHANGE_TEXT, 'clsNSEL',
    [c.C_V_NSEL_DERIVATIVES, 'derivatives', c.C_S_NSEL_SPTCOM_DESC, c.C_V_NSEL_SPOT]),
  exchange(c.C_S_MSX_EXCHANGE_TEXT, 'clsMCXSX',
    [c.C_V_MSX_DERIVATIVES, 'derivatives', c.C_S_MCXSX_CUR, c.C_V_MSX_SPOT],
    [c.C_V_MSX_CASH,        'cash',        c.C_S_MCXSX_EQ],
    [c.C_V_MSX_FAO,         'derivatives', c.C_S_MCXSX_FUT, c.C_V_MSX_CASH]),
  exchange(c.C_S_NMCE_EXCHANGE_TEXT, 'clsNMCE', [c.C_V_NMCE_DERIVATIVES, 'derivatives', c.C_S_NMCE_FAO]),
  exchange(c.C_S_DSE_EXCHANGE_TEXT, undefined, [c.C_V_DSE_CASH, 'cash', c.C_S_DSE_EQUITIES_DESC]),
  exchange(c.C_S_NSX_EXCHANGE_TEXT, 'clsNSX',
    [c.C_V_NSX_DERIVATIVES, 'derivatives', c.C_S_NSX_FUTURES_DESC, c.C_V_NSX_SPOT]),
  exchange(c.C_S_BSECDX_EXCHANGE_TEXT, 'clsBSECDX',
    [c.C_V_BSECDX_DERIVATIVES, 'derivatives', c.C_S_BSECDX_FUTURES_DESC, c.C_V_BSECDX_SPOT]),
  // The commodity markets of the two stock exchanges follow the rules of NMCE.
  exchange(c.C_S_NSE_COMM_DESC, 'clsNMCE', [c.C_V_NSECOMM_DERIVATIVES, 'derivatives', '']),
  exchange(c.C_S_BSE_COMM_DESC, 'clsNMCE', [c.C_V_BSECOMM_DERIVATIVES, 'derivatives', '']),
  exchange(c.C_S_DGCX_EXCHANGE_TEXT, undefined,
    [c.C_V_DGCX_DERIVATIVES, 'derivatives', c.C_S_DGCX_FUTURES_DESC, c.C_V_DGCX_SPOT]),
  exchange(c.C_S_BFX_EXCHANGE_TEXT, undefined,
    [c.C_V_BFX_DERIVATIVES, 'derivatives', c.C_S_BFX_FUTURES_DESC, c.C_V_BFX_SPOT]),
  // Offers for sale, public issues and bonds.
  exchange(c.C_S_OTSTXT_EXCHANGE_TEXT, 'clsNSEOTS', [c.C_V_OFS_IPO_BONDS, 'cash', c.C_S_IPO_DESC]),
  exchange(c.C_S_ICEX_EXCHANGE_TEXT, 'clsICEX', [c.C_V_ICEX_DERIVATIVES, 'derivatives', c.C_S_ICEX_FAO]),
]

const byName = new Map(
  exchanges.flatMap((exchange) =>
    [exchange.text, ...exchange.segments.map(({ id }) => segmentOfId(id)?.gatewayName ?? '')]
      .filter(Boolean)
      .map((name) => [name, exchange] as const),
  ),
)

/** An exchange by its text beside a scrip ("NSE") or by the gateway's name of one of its segments ("NSE_FO"). */
export const exchangeNamed = (name: string) => byName.get(name)
