import { clsConstants as c } from '@/core/constants'

/** Segments that open with an auction; elsewhere its states mean nothing. */
const withPreOpen: number[] = [
  c.C_V_NSE_CASH,
  c.C_V_NSE_DERIVATIVES,
  c.C_V_BSE_CASH,
  c.C_V_BSE_DERIVATIVES,
  c.C_V_MSX_CASH,
]
const dubai: number[] = [c.C_V_DFM_CASH]

/** The states of the normal market, and the segments that have them when not all do. */
const states = new Map<string, [text: string, segments?: number[]]>([
  ['0', ['Pre Open', withPreOpen]],
  ['1', ['Open']],
  ['2', ['Close']],
  ['3', ['Pre Open Ended', withPreOpen]],
  ['4', ['Post Closing']],
  ['5', ['Close']],
  ['6', ['Pre Closing', dubai]],
  ['7', ['Closing', dubai]],
])

type State = number | string

/** The state of a segment from those of its sessions, each "1" while it is open. */
export function getMktStatusDesc(
  normal: State,
  afterMarket: State,
  extended: State,
  segment: number | string,
) {
  if (String(afterMarket) === '1') return 'AMO'
  if (String(extended) === '1') return 'Extended Market'
  const [text, segments] = states.get(String(normal)) ?? []
  return text && (!segments || segments.includes(Number(segment))) ? text : 'Unavailable'
}

const colours = new Map<string, string>([
  ['OPEN', 'OPEN'],
  ['PRE OPEN', 'OPEN'],
  ['SPOS OPEN', 'OPEN'],
  ['MATCHING OPEN', 'OPEN'],
  ['CLOSE', 'CLOSE'],
  ['SPOS CLOSE', 'CLOSE'],
  ['MATCHING CLOSE', 'CLOSE'],
  ['PRE OPEN ENDED', 'CLOSE'],
  ['UNAVAILABLE', 'UNAV'],
  ['', 'UNAV'],
  ['-', 'UNAV'],
  ['EXTENDED MARKET', 'EXTMKT'],
])

/** The style of an exchange's tile in this state. */
export const getMktStatusColor = (status: string | null | undefined) =>
  `Exchange_tile ${status == null ? '' : (colours.get(status.toUpperCase()) ?? 'AMO')}`
