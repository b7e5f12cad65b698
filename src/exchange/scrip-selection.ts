import { g } from '@/core/state'
import type { RuleSet } from './exchanges'
import { EQUITIES, FUTCOM, FUTIDX, FUTIVX, FUTSTK, OPTFUT, OPTIDX, OPTSTK } from './instruments'

/** What somebody has chosen in a form that names a contract by its parts. */
export interface ScripSelection {
  SelInstrument?: string
  SelSymbol?: string
  SelSeries?: string
  SelStrikePrice?: number | string
  SelOptionType?: string
  SelExpDate?: string
}

type Kind = 'share' | 'future' | 'option'

const ofShares = new Map<string, Kind>([
  [EQUITIES, 'share'],
  [FUTIDX, 'future'],
  [FUTSTK, 'future'],
  [OPTIDX, 'option'],
  [OPTSTK, 'option'],
])
const ofCommodities = new Map<string, Kind>([
  [FUTCOM, 'future'],
  [OPTFUT, 'option'],
])

/** Other instruments are checked for their symbol alone. */
const kinds: Record<RuleSet, Map<string, Kind>> = {
  clsNSE: new Map([...ofShares, [FUTIVX, 'future']]),
  clsBSE: ofShares,
  clsNSX: ofShares,
  clsBSECDX: ofShares,
  clsMCXSX: ofShares,
  clsNSEL: ofShares,
  clsNMCE: ofShares,
  clsMCX: ofCommodities,
  clsICEX: ofCommodities,
  clsNCDEX: new Map([...ofCommodities, [FUTIDX, 'future'], [OPTIDX, 'option']]),
  clsNSEOTS: new Map([[EQUITIES, 'share']]),
}

type Part = 'SelSeries' | 'SelExpDate' | 'SelStrikePrice' | 'SelOptionType'

/** The parts of each kind: whether it has them, and the message when that is not so. */
const parts: Record<Kind, [part: Part, has: boolean, message: string][]> = {
  share: [
    ['SelSeries', true, 'KXQT27'],
    ['SelExpDate', false, 'KXQT28'],
    ['SelStrikePrice', false, 'KXQT29'],
    ['SelOptionType', false, 'KXQT30'],
  ],
  future: [
    ['SelSeries', false, 'KXQT32'],
    ['SelExpDate', true, 'KXQT33'],
    ['SelStrikePrice', false, 'KXQT34'],
    ['SelOptionType', false, 'KXQT35'],
  ],
  option: [
    ['SelSeries', false, 'KXQT32'],
    ['SelExpDate', true, 'KXQT33'],
    ['SelStrikePrice', true, 'KXQT34'],
    ['SelOptionType', true, 'KXQT35'],
  ],
}

/** The messages for what is missing or too much; none when the selection names a contract. */
export function errorsIn(rules: RuleSet, selection: ScripSelection) {
  const kind = kinds[rules].get(selection.SelInstrument ?? '')
  const symbol = selection.SelSymbol ?? ''
  const wrong = (kind ? parts[kind] : []).filter(
    ([part, has]) => has === (String(selection[part] ?? '') === ''),
  )
  return [
    ...(symbol ? [] : ['KXQT26']),
    ...wrong.map(([, , message]) => message),
    ...(symbol && !/[a-z0-9&*-]$/i.test(symbol) ? ['KXQT39'] : []),
  ].map((code) => g.dMsgMaster.getItem(code) ?? '')
}
