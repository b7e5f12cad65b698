/** Which fields of the order ticket apply. */
export type Field =
  | 'hasBuySell'
  | 'hasExchange'
  | 'hasInstrument'
  | 'hasSymbol'
  | 'hasOrderType'
  | 'hasQty'
  | 'hasPrice'
  /** The part of the quantity that the market gets to see. */
  | 'hasDiscQty'
  | 'hasTriggerPrice'
  | 'hasProductType'
  | 'hasValidity'
  /** The last day of a good-till-date order. */
  | 'hasDay'
  | 'hasSeries'
  | 'hasOptionType'
  | 'hasExpire'
  /** How far a market order may stray from the price, in percent. */
  | 'hasProdPer'
  | 'hasStrikePrice'
  | 'hasCOL'
  /** The COL option may be changed; an exchange without this flag always allows it. */
  | 'hasCOLEnabled'
  | 'hasCutOff'
  | 'hasTrailingSL'

/** A field that isn't named keeps its flag, and so does one whose value is undefined. */
export type Flags = { readonly [Name in Field]?: boolean | undefined }

export function changed(flags: Flags, changes: Flags): Flags {
  const given = Object.entries(changes).filter(([, value]) => value !== undefined)
  return { ...flags, ...Object.fromEntries(given) }
}

export const switched = (fields: readonly Field[], on: boolean): Flags =>
  Object.fromEntries(fields.map((field) => [field, on]))
