import { clsTradingMethod } from '@/market'
import type { ScanQuery } from '@/services/records'
import type { IndexSectorEntry } from '../public/index-sectors'
import { getSegmentExchanges, type ExchangeChoice, type SegmentName } from './segments'

/** The codes of the instruments, by the names under which they are shown and stored. */
export const instruments = { All: 'All', Futures: 'FUT', Options: 'OPT', Call: 'CE', Put: 'PE' }
export const expiries = { Near: 'Near Month', Next: 'Next Month', Far: 'Far Month' }

/** "NEXT MONTH" */
export const monthText = (expiry: string) => `${expiry.toUpperCase()} MONTH`

/** Among which scrips a scan looks. */
export interface ScanChoice {
  segment: SegmentName
  exchange: ExchangeChoice
  /** An index or a sector; "All" for the whole exchange. */
  index: string
  /** Both have no meaning for shares. */
  instrument: keyof typeof instruments
  expiry: keyof typeof expiries
}

type Texts = Partial<Record<'exchange' | 'index' | 'instrument' | 'expiry', string>>

/** The choices as the phone stores them, for every group and every user. */
export type ScreenerFilterSet = Partial<Record<SegmentName, Texts>> & {
  /** The segment that was last chosen by hand. */
  selectedSegmentName?: SegmentName
  segmentSelected?: number
}

/** The indices or the sectors of an exchange, as its choice says; none for the whole exchange. */
export const entriesOf = ({ Value }: ExchangeChoice, entries: readonly IndexSectorEntry[]) =>
  entries.filter(({ nExchange, nFlag }) => nExchange === Value.exchName && nFlag === Value.flagIndexSector)

/** Leaves out the indices and sectors of an exchange that has none, or whose list could not be loaded. */
export const offeredExchanges = (segment: SegmentName, entries: readonly IndexSectorEntry[]) =>
  getSegmentExchanges(segment).filter(
    (choice) => !choice.Value.flagIndexSector || entriesOf(choice, entries).length > 0,
  )

const isOneOf = <Names extends object>(
  names: Names,
  text: string | undefined,
): text is keyof Names & string => text !== undefined && Object.hasOwn(names, text)

/** The index or sector that is shown first on an exchange: the stored one, else the best known, else the first. */
export function firstIndex(
  exchange: ExchangeChoice,
  entries: readonly IndexSectorEntry[],
  stored: Texts = {},
) {
  const names = entriesOf(exchange, entries).map(({ nIndex }) => nIndex)
  return (
    names.find((name) => stored.exchange === exchange.Name && name === stored.index) ??
    names.find((name) => ['SENSEX', 'NIFTY 50'].includes(name.toUpperCase())) ??
    names[0] ??
    'All'
  )
}

/**
 * What is chosen in a segment at first: the stored choices as far as they are still on offer, else the defaults.
 * Undefined when the client may see no exchange of the segment.
 */
export function choiceOf(
  segment: SegmentName,
  stored: Texts = {},
  entries: readonly IndexSectorEntry[],
): ScanChoice | undefined {
  const exchanges = offeredExchanges(segment, entries)
  const exchange =
    exchanges.find(({ Name }) => Name === stored.exchange) ??
    exchanges.find(({ Name }) => ['NSE INDEX', 'BSE INDEX'].includes(Name.toUpperCase())) ??
    exchanges[0]
  return (
    exchange && {
      segment,
      exchange,
      index: firstIndex(exchange, entries, stored),
      instrument: isOneOf(instruments, stored.instrument) ? stored.instrument : 'All',
      expiry: isOneOf(expiries, stored.expiry) ? stored.expiry : 'Near',
    }
  )
}

export const textsOf = ({ segment, exchange, index, instrument, expiry }: ScanChoice): Texts =>
  segment === 'Equity' ? { exchange: exchange.Name, index } : { exchange: exchange.Name, instrument, expiry }

export const queryOf = ({
  segment,
  exchange,
  index,
  instrument,
  expiry,
}: ScanChoice): Omit<ScanQuery, 'scan'> => ({
  segment: clsTradingMethod.getMappedMarketSegmentId(exchange.Value.exchID),
  index,
  ...(segment === 'Equity'
    ? { instrument: '-', expiry: '-' }
    : { instrument: instruments[instrument], expiry }),
})
