/*
 * Answers look-ups of instruments by words, by symbol with kind and expiry, by asset token, by
 * ISIN and by segment with token. The GET routes reply in the nested shape of a search engine:
 * rows under hits, or expiries as buckets under aggregations. The POST routes give a flat list
 * instead. Expiry requests first gather options, narrow them by the segment mask and then fold
 * them into one chain per underlying.
 */
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { search } from '../../market/search'
import { segmentByApi } from '../../market/segments'
import { fieldsOf, listOf, textOf } from '../gateway'
import { reference, result, segmentByMask } from './reference'

const hits = (rows: readonly Instrument[]) =>
  result({ hits: { hits: rows.map((row) => ({ _source: row })) } })

/** The expiries of the options on one underlying, the nearest first. */
interface Chain {
  key: { symbol: string; exchange: string; desc: string }
  optexp: { buckets: { key: string }[] }
}

/**
 * Groups by exchange and symbol together, so a symbol that has options on two exchanges gives two
 * chains. The chains keep the order in which their first options came in.
 */
function chains(options: readonly Instrument[]): Chain[] {
  const groups = new Map<string, Instrument[]>()
  for (const row of options) {
    const name = `${row.sExchange} ${row.sSymbol}`
    if (!groups.has(name)) groups.set(name, [])
    groups.get(name)?.push(row)
  }
  return [...groups.values()].flatMap((rows) => {
    const [first] = rows
    if (!first) return []
    // The map serves as an ordered set: rows go in by the numeric expiry and are keyed by its
    // text, so the many strikes of one day leave a single key at the place of the first. The sort
    // changes only the group's own array, not the caller's.
    const days = new Map(
      rows.sort((a, b) => a.nExpiryDate - b.nExpiryDate).map((row) => [row.nExpiryDate1, true]),
    )
    return [
      {
        key: {
          symbol: first.sSymbol,
          exchange: first.sExchange,
          desc: first.sDerivitiveDesc.split('--')[0] ?? '',
        },
        optexp: { buckets: [...days.keys()].map((key) => ({ key })) },
      },
    ]
  })
}

const buckets = (found: readonly Chain[]) =>
  result({ hits: { hits: [] }, aggregations: { optsym: { buckets: found } } })

const isOption = ({ sOptionType }: Instrument) => sOptionType !== ''
const seenBy = (mask?: string) => {
  // A mask is a sum of segment bits, and -1 or no mask at all lets every segment through. With a
  // mask of 5, segments 1 and 4 pass and 2 does not. Text that is no number becomes NaN, which
  // matches nothing.
  const allowed = mask === undefined ? -1 : Number(mask)
  return ({ nMarketSegmentId }: Instrument) => allowed === -1 || (allowed & nMarketSegmentId) !== 0
}

/** Whose options the text means; futures are found by the same words and are fewer. */
const underlyings = (text: string, mask: string) => [
  ...new Set(
    search({ text: `${text} FUT`, segments: Number(mask), count: 60 }).map(({ sSymbol }) => sSymbol),
  ),
]

/** "null" stands for anything, a kind may be cut short: "FUT". */
const contracts = ({ instrument = 'null', expiry = 'null', symbol = '', mask }: Record<string, string>) =>
  instruments
    .bySymbol(symbol.toUpperCase())
    .filter(({ sInstrumentName }) => instrument === 'null' || sInstrumentName.startsWith(instrument))
    .filter(({ nExpiryDate1 }) => expiry === 'null' || nExpiryDate1 === expiry)
    .filter(seenBy(mask))

/**
 * The kind is compared by its beginning, so "OPT" takes in every instrument name that starts with
 * it, and an empty kind takes all contracts of the asset.
 */
const ofAsset = (token: string, kind: string) =>
  instruments
    .contracts(({ assetToken }) => assetToken === Number(token))
    .filter(({ sInstrumentName }) => sInstrumentName.startsWith(kind))

export const routes = [
  reference('GET', 'v1/getScripLookUp/:text/:mask/:skip/:count/:indices', ({ params }) => {
    const { text = '', mask, skip, count } = params
    return hits(search({ text, segments: Number(mask), skip: Number(skip), count: Number(count) }))
  }),
  reference('GET', 'v1/getDistinctExpiry/:text/OPT/:mask', ({ params: { text = '', mask = '-1' } }) =>
    buckets(
      chains(
        underlyings(text, mask).flatMap((symbol) =>
          instruments.bySymbol(symbol).filter(isOption).filter(seenBy(mask)),
        ),
      ),
    ),
  ),
  reference('GET', 'v1/getDistinctExpirybyToken/:token/:kind/:mask', ({ params }) =>
    buckets(
      chains(
        ofAsset(params.token ?? '', params.kind ?? '')
          .filter(isOption)
          .filter(seenBy(params.mask)),
      ),
    ),
  ),
  ...['', '/:mask'].map((mask) =>
    reference(
      'GET',
      `v1/getScripFromInstrumentAndExchange/:instrument/:expiry/:symbol${mask}`,
      ({ params }) => hits(contracts(params)),
    ),
  ),
  reference('GET', 'v1/getScripFromInstandExchange/:instrument/:expiry/:symbol/:mask', ({ params }) =>
    hits(contracts(params)),
  ),
  reference('GET', 'v1/getScripbyAssetToken/:token/:kind', ({ params }) =>
    hits(ofAsset(params.token ?? '', params.kind ?? '').filter(({ nSpread }) => !nSpread)),
  ),
  reference('POST', 'v1/getScripbyISIN', ({ body }) =>
    result(listOf(fieldsOf(body).isin).flatMap((isin) => instruments.byIsin(textOf(isin)))),
  ),
  reference('POST', 'v1/getScripbytokenandMktSegId', ({ body }) =>
    result(
      listOf(fieldsOf(body).scrips).flatMap((one) => {
        // A pair whose segment is unknown, or whose token finds nothing there, yields an empty
        // list that flatMap drops. The reply can therefore be shorter than the request, and its
        // rows cannot be matched to it by position.
        const { mkt, token } = fieldsOf(one)
        const segment = segmentByApi.get(textOf(mkt))
        return (segment && instruments.find(segment.id, textOf(token))) ?? []
      }),
    ),
  ),
  reference('POST', 'v1/getScripBySymbol/:mask/:skip/:count/:indices', ({ params, body }) => {
    const text = textOf(fieldsOf(body).scrip_info)
    const found = search({
      text,
      segments: Number(params.mask),
      skip: Number(params.skip),
      count: Number(params.count),
    })
    // Built by hand because each row also carries the id of its segment, looked up from the
    // segment bit.
    return {
      status: 'SUCCESS',
      result: found.map((row) => ({ ...row, MktSegId: segmentByMask.get(row.nMarketSegmentId)?.id })),
    }
  }),
]
