/*
 * Decides which order fields apply on an exchange, as sets of on/off flags. While no instrument is
 * known the flags come from `initialFields`; after that `fieldsOfInstrument` takes the first
 * fitting row in the table of the rule set. Its result names a general field just to turn it off,
 * so it has to be laid over the initial flags: laid over those of an earlier instrument, a field
 * which that one had lost would stay off.
 */
import { g } from '@/core/state'
import type { RuleSet } from './exchanges'
import { switched, type Field, type Flags } from './field-flags'
import * as i from './instruments'

/** These apply to every order, unless a row below says otherwise. */
const general: Field[] = [
  'hasBuySell',
  'hasExchange',
  'hasInstrument',
  'hasSymbol',
  'hasOrderType',
  'hasQty',
  'hasPrice',
  'hasDiscQty',
  'hasTriggerPrice',
  'hasProductType',
  'hasValidity',
  'hasDay',
]
/** These apply only where a row below names them. */
const special: Field[] = ['hasSeries', 'hasOptionType', 'hasExpire', 'hasProdPer', 'hasStrikePrice', 'hasCOL']

const series: Field[] = ['hasSeries']
const expiry: Field[] = ['hasExpire']
const option: Field[] = ['hasExpire', 'hasStrikePrice', 'hasOptionType']
const protection: Field[] = ['hasProdPer']
const col: Field[] = ['hasCOL']

/**
 * Meant for the `without` place of a row: these are general fields, which stay on unless they are
 * listed there.
 */
const disclosed: Field[] = ['hasDiscQty']
const disclosedAndDay: Field[] = ['hasDiscQty', 'hasDay']

interface Row {
  /** None: all instruments that have no row of their own. */
  instruments?: readonly string[]
  /**
   * The lookup first turns the whole special list off, so a field left out here is off, and []
   * means that no special field applies.
   */
  special: Field[]
  /** General fields that don't apply here. */
  without?: Field[]
}
const row = (instruments: readonly string[], special: Field[], without?: Field[]): Row => ({
  instruments,
  special,
  without,
})
/**
 * Fits any instrument, as it names none. It has to be the last row of its table, because the
 * search stops at the first row that fits.
 */
const others = (special: Field[], without?: Field[]): Row => ({ special, without })

const { EQUITIES, FUTIDX, FUTIVX, FUTSTK, FUTCUR, FUTINT, FUTIRC, FUTIRD, FUTIRF, FUTIRT } = i
/**
 * `auctions` is a list already, so it goes into `row` without the brackets that single instruments
 * need.
 */
const { CUR, INDEX, UNDCUR, UNDIRD, UNDIRT, FUTCOM, OPTFUT, auctions } = i

/**
 * Shared by clsMCX and clsICEX, so a change here reaches both.
 */
const commodities: Row[] = [
  row([FUTCOM], expiry),
  row([OPTFUT], option, disclosed),
  row(auctions, [], disclosed),
  others([]),
]

// prettier-ignore
const rows: Record<RuleSet, Row[]> = {
  clsNSE: [
    row([EQUITIES],                                series),
    row([FUTIDX, FUTIVX, FUTSTK, FUTCUR, FUTINT],  [...expiry, ...col], disclosedAndDay),
    others(                                        [...option, ...col], disclosedAndDay),
  ],
  clsBSE: [
    row([EQUITIES],                                series),
    row([FUTIDX, FUTSTK, FUTCUR, FUTINT],          [...expiry, ...protection], disclosedAndDay),
    others(                                        [...option, ...protection], disclosedAndDay),
  ],
  clsNSX: [
    row([EQUITIES],                                series),
    row([FUTIDX, FUTCUR, FUTIRC, FUTIRD, FUTIRT],  [...expiry, ...col]),
    row([INDEX, UNDCUR, UNDIRD, UNDIRT],           col),
    others(                                        option),
  ],
  clsBSECDX: [
    row([EQUITIES, CUR],                           series),
    row([FUTCUR, FUTIRD, FUTIRT],                  [...expiry, ...col]),
    others(                                        [...option, ...col]),
  ],
  clsMCXSX: [
    row([EQUITIES],                                series),
    row([FUTIDX, FUTSTK, FUTCUR, FUTINT, FUTIRF],  expiry),
    row([CUR],                                     []),
    others(                                        option),
  ],
  clsMCX: commodities,
  clsICEX: commodities,
  clsNCDEX: [
    row([FUTCOM, FUTIDX],                          expiry),
    row([OPTFUT],                                  option, disclosed),
    others(                                        [], ['hasOrderType', 'hasValidity', ...disclosed]),
  ],
  clsNSEL: [
    row([FUTCOM],                                  expiry),
    others(                                        []),
  ],
  clsNMCE: [
    row([FUTCOM],                                  expiry, disclosed),
    others(                                        []),
  ],
  clsNSEOTS: [
    row([EQUITIES],                                series,
      ['hasBuySell', 'hasOrderType', 'hasProductType', 'hasValidity', 'hasTriggerPrice', ...disclosed]),
    others(                                        [...series, ...option, ...protection]),
  ],
}

/** What an instrument changes in the initial flags. */
export function fieldsOfInstrument(rules: RuleSet, instrument: string): Flags {
  // For clsNCDEX and OPTFUT the second row fits: hasExpire, hasStrikePrice and hasOptionType go
  // on, the other special fields and hasDiscQty go off.
  const found = rows[rules].find(({ instruments }) => !instruments || instruments.includes(instrument))
  return {
    ...switched(special, false),
    ...switched(found?.special ?? [], true),
    ...switched(found?.without ?? [], false),
  }
}

/**
 * Here the special fields start off; elsewhere they start on until an instrument narrows them
 * down.
 */
const commodityExchanges: RuleSet[] = ['clsMCX', 'clsNCDEX', 'clsNMCE', 'clsNSEL', 'clsICEX']
/**
 * Decides hasCOL after the special fields are spread, so clsBSE, which starts with those on, still
 * gets hasCOL false. Rule sets not listed here get no hasCOLEnabled at all.
 */
const withCol: RuleSet[] = ['clsNSE', 'clsBSECDX', 'clsNSX']

/** The flags while no instrument is known. */
export const initialFields = (rules: RuleSet): Flags => ({
  ...switched(general, true),
  ...switched(special, !commodityExchanges.includes(rules)),
  hasCOL: withCol.includes(rules),
  ...(withCol.includes(rules) && { hasCOLEnabled: rules !== 'clsNSE' || g.isNSEFAOCOLAllowed }),
  hasCutOff: false,
  ...(rules === 'clsNSEOTS' && { hasTrailingSL: false }),
})
