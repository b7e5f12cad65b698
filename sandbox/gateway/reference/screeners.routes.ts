/*
 * Answers the screener's calls: the list of scans, the indices and sectors to choose from, and the
 * results. A search first gathers candidates, from the known companies for shares or from the
 * contracts of a segment for everything else. `run` then scores and cuts them, and the survivors
 * are written as rows. Two further routes rank by the size of the move alone and put a signal in
 * words beside each scrip.
 */
import { clock, secondsSince1980 } from '../../clock'
import { priceText } from '../../exchange/contract-value'
import { Refusal } from '../../http/router'
import { companies } from '../../market/companies'
import { indices } from '../../market/indices'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { segments } from '../../market/segments'
import { chance } from '../../random'
import { nearestOptions } from './derivatives.routes'
import { colourOf, reference, result, segmentByMask } from './reference'
import { run, scanGroups, type Found, type Scan, type ScanGroup } from './scans'

/**
 * The group's number is its place plus one, so moving a group in the table would change the
 * numbers of others. There are always two sets of scan fields; a scan that is not there gives
 * empty texts and an id of 0.
 */
const groupRow = ({ name, category, description, scans, markets, isOff }: ScanGroup, place: number) => {
  // Markets 'DCX' give 0 for shares and 1 for each of the other three.
  const allowed = (letter: string) => (markets.includes(letter) ? 1 : 0)
  return {
    GroupId: place + 1,
    GroupName: name,
    Category: category,
    Description: description,
    ImagePath: category.split(' ')[0]?.toLowerCase(),
    ...Object.fromEntries(
      [0, 1].flatMap((i) => [
        [`ScannerName_${i + 1}`, scans[i]?.name ?? ''],
        [`ScannerId_${i + 1}`, scans[i]?.id ?? 0],
        [`RedisKeyPrefix_${i + 1}`, scans[i]?.key ?? ''],
      ]),
    ),
    EqAllowed: allowed('E'),
    DervAllowed: allowed('D'),
    CommAllowed: allowed('C'),
    CurrAllowed: allowed('X'),
    FundamentalTechnical: 'T',
    IsEnabled: isOff ? 0 : 1,
  }
}

/**
 * Decides how candidates are sought: these two go through the companies, any other segment through
 * its contracts.
 */
const cashSegments = [segments.nse, segments.bse]
/**
 * In the order in which the companies first name them. The place becomes part of the code sent for
 * a sector.
 */
const sectors = [...new Set(companies.map(({ sector }) => sector))]

/** The well-known shares of an exchange, or those of one of its indices or sectors. */
function shares(mask: number, name: string): Instrument[] {
  const segment = segmentByMask.get(mask)
  // The exchange has to fit as well as the name. A name that is no index there is tried as a
  // sector, and an unknown one finds no company at all.
  const index = indices.find((one) => one.segment === segment && one.name === name)
  const wanted = index
    ? index.members.map(({ company }) => company)
    : companies.filter(({ sector }) => name === 'All' || sector === name)
  // A company that is not found in this segment is left out.
  return wanted.flatMap(({ symbol }) => instruments.named(symbol, segment?.id ?? 0) ?? [])
}

/**
 * The place in this list says how many expiry months to skip.
 */
const months = ['Near', 'Next', 'Far']
/**
 * A kind that is not in the map, such as '-', lets every contract through.
 */
const kinds = new Map<string, (row: Instrument) => boolean>([
  ['FUT', ({ sOptionType }) => !sOptionType],
  ['OPT', ({ sOptionType }) => sOptionType !== ''],
  ['CE', ({ sOptionType }) => sOptionType === 'CE'],
  ['PE', ({ sOptionType }) => sOptionType === 'PE'],
])

/**
 * Cuts off the two digits of the day, so '31JUL2025' becomes 'JUL2025' and all expiries within one
 * month count as the same.
 */
const monthOf = ({ nExpiryDate1 }: Instrument) => nExpiryDate1.slice(2)

/** Options that nobody trades are left out, and there are many of those. */
const isNearMoney = (row: Instrument) => {
  // Futures have no strike to compare, so they stay.
  if (!row.sOptionType) return true
  const spot = instruments.underlying(row)
  // Within 3% on either side: with the underlying at 1000, a strike of 980 stays and one of 1050
  // goes. An option whose underlying is not found goes too.
  return spot !== undefined && Math.abs(Number(row.nStrikePrice1) / instruments.homePrice(spot) - 1) < 0.03
}

function contracts(mask: number, kind: string, expiry: string): Instrument[] {
  const all = instruments
    .contracts(({ segment }) => segment.mask === mask)
    .filter((row) => !row.nSpread && (kinds.get(kind)?.(row) ?? true))
  // Sorting by date first is what puts the months in order, since a set keeps the order in which
  // things are added. The sort changes `all` itself, which is a fresh array after the filter.
  const inOrder = new Set(all.sort((a, b) => a.nExpiryDate - b.nExpiryDate).map(monthOf))
  // An expiry that is not in `months` gives -1, which is raised to 0, the nearest month. A month
  // further off than there are contracts gives undefined, and then nothing matches.
  const wanted = [...inOrder][Math.max(0, months.indexOf(expiry))]
  return all.filter((row) => monthOf(row) === wanted && isNearMoney(row))
}

/**
 * The last price goes out twice, as text for the instrument in `nLTP` and as a bare number in
 * `nData`. `sData` is the figure that the scan names, or empty if it names none.
 */
const resultRow = ({ instrument, quote, change }: Found, scan: Scan) => ({
  sSymbol: instrument.sSymbol,
  sSeries: instrument.sSeries,
  sInstrumentName: instrument.sInstrumentName,
  sOptionType: instrument.sOptionType || 'XX',
  sSectorName: companies.find(({ symbol }) => symbol === instrument.sSymbol)?.sector ?? '',
  nMarketSegmentId: instrument.nMarketSegmentId,
  nToken: instrument.nToken,
  nLTP: priceText(instrument, quote.last),
  nClose: quote.close,
  nOpen: quote.open,
  nHigh: quote.high,
  nLow: quote.low,
  nPercChange: change.toFixed(2),
  nVolume: quote.volume,
  nOpenInterest: quote.openInterest,
  nExpiryDate: String(instrument.nExpiryDate),
  nStrikePrice: instrument.nStrikePrice1 || '0.00',
  nData: quote.last,
  sData: scan.shows && String(quote[scan.shows]),
})

/** Opportunities as they turn up during the day, the latest first. */
const signals: readonly [text: string, fits: (found: Found) => boolean][] = [
  ['Near 52 week high', ({ quote }) => quote.last > quote.yearHigh * 0.98],
  ['Near 52 week low', ({ quote }) => quote.last < quote.yearLow * 1.02],
  ['Day high broken', ({ quote }) => quote.last >= quote.high * 0.9995],
  ['Day low broken', ({ quote }) => quote.last <= quote.low * 1.0005],
  ['Sharp move', ({ change }) => Math.abs(change) > 1],
]

/**
 * A fall counts as much as a rise; what has not moved scores 0 and is dropped by `run`.
 */
const moves: Scan['score'] = (_quote, change) => Math.abs(change)

/**
 * The instrument is spread first, so the fields written after it win over any of the same name.
 */
const signalRow = (found: Found, text: string) => ({
  ...found.instrument,
  nLTP: found.quote.last.toFixed(2),
  ltpClass: colourOf(found.change),
  nPercChange: found.change.toFixed(2),
  sDataDesc: text,
})

/**
 * The first signal that fits is taken, so their order is their rank: a share near its year's high
 * that also moved sharply is reported as near the high.
 */
const signalOf = (found: Found) => signals.find(([, fits]) => fits(found))?.[0]

export const routes = [
  reference('GET', 'v1/getAppZoltScannerDetails', () => result(scanGroups.map(groupRow))),
  reference('GET', 'v1/getIndexSectorList', () =>
    result(
      cashSegments.map(({ id, mask, exchange }) => {
        // Flag 1 is for indices and 2 for sectors, and the code joins it with the place: the third
        // index gets '102', the second sector '201'. The codes stay apart as long as there are no
        // more than a hundred indices.
        const row = (Flag: number) => (Name: string, i: number) => ({
          Name,
          Flag,
          nMktSegId: mask,
          Exchange: exchange,
          Code: String(Flag * 100 + i),
        })
        // An index without members is not offered, because a search in it would find nothing.
        const names = indices
          .filter(({ segment, members }) => segment.id === id && members.length)
          .map(({ name }) => name)
        return [...names.map(row(1)), ...sectors.map(row(2))]
      }),
    ),
  ),
  reference('GET', 'v1/getAnalyticsData/ZoltScreener/:mask/:index/:key/:kind/:expiry', ({ params }) => {
    const { mask, index = 'All', key, kind = '-', expiry = '-' } = params
    const group = scanGroups.find(({ scans }) => scans.some((scan) => scan.key === key))
    const scan = group?.scans.find((one) => one.key === key)
    if (!scan) throw new Refusal(400, 'There is no such scan')
    // The mask comes as text from the path, hence the conversion. For contracts the index is
    // ignored; for shares the kind and the expiry are.
    const isCash = cashSegments.some((segment) => segment.mask === Number(mask))
    const found = isCash ? shares(Number(mask), index) : contracts(Number(mask), kind, expiry)
    // Done before ranking, so that contracts of another kind can't take up the places that `run`
    // gives out.
    const candidates = found.filter(({ sInstrumentName }) => !scan.kind || sInstrumentName === scan.kind)
    const find = (one: Scan, among = candidates) =>
      run(one.score, among).map((found) => resultRow(found, one))
    if (group?.name !== 'Advance / Decline') return result(find(scan))
    const both = (among: Instrument[]) => {
      // Relies on the order of the group's scans, advance first. Both lists are sent whichever of
      // the two keys was asked for.
      const [advance, decline] = group.scans.map((one) => find(one, among))
      return { advance, decline }
    }
    // The answer is keyed by the very name that was asked for.
    if (index !== 'All') return result({ [index]: both(candidates) })
    // The small companies stand apart.
    const isBig = ({ sSymbol }: Instrument) =>
      companies.some(({ symbol, weight }) => symbol === sSymbol && weight > 0)
    return result({
      All: both(candidates.filter(isBig)),
      Others: both(candidates.filter((one) => !isBig(one))),
    })
  }),
  reference('GET', 'v1/visTrelData/:mask/:index/:any', ({ params }) => {
    // The 40 are chosen before the signals are looked at, so fewer rows can come back.
    const found = run(moves, shares(Number(params.mask), params.index ?? 'All'), 40)
    return {
      status: 1,
      result: found.flatMap((one) => {
        const text = signalOf(one)
        // Seconds of the wall clock since 1970.
        const at = secondsSince1980(clock.now()) + 315_532_800 - chance(one.instrument.sSymbol).whole(5, 3600)
        // A scrip without a signal gets no row here, whereas the next route calls it 'Steady'.
        return text ? [{ ...signalRow(one, text), nTimeStamp: at }] : []
      }),
    }
  }),
  reference('GET', 'v1/FNOPulseData/:any/:symbol/*rest', ({ params }) => {
    const { symbol = '' } = params
    const futures = instruments
      .bySymbol(symbol)
      .filter(
        ({ nSegmentId, sOptionType, nSpread, nExpiryDate }) =>
          nSegmentId === segments.nseFo.id && !sOptionType && !nSpread && nExpiryDate,
      )
    // Futures and options are ranked apart, so the options can't push out the futures; at most two
    // of each are sent.
    return {
      status: 1,
      result: [...run(moves, futures, 2), ...run(moves, nearestOptions(segments.nseFo.mask, symbol), 2)].map(
        (found) => signalRow(found, signalOf(found) ?? 'Steady'),
      ),
    }
  }),
]
