/*
 * Answers scrip lookups by text, symbol, underlying, token or ISIN, and lists the indices. Each
 * route turns its address or body into a query on the search or the instruments, and most wrap the
 * rows with `found`; the two POST routes and the index list give a plain `result`. Nothing is kept
 * here, so contracts come and go with the clock's day. Where a mask applies, a row passes when its
 * segment's bit is set in it.
 */
import { NONTRANSACTIONAL } from '../../src/core/constants/service-paths'
import { fieldsOf, listOf, numberOf, open, textOf } from '../gateway/gateway'
import { TENANT } from '../gateway/tenant'
import type { Call } from '../http/router'
import { indices } from './indices'
import type { Instrument } from './instrument'
import { instruments } from './instruments'
import { search } from './search'
import { segmentByApi } from './segments'

const here = `${NONTRANSACTIONAL}${TENANT}/v1`

/** The sum of the masks of the segments that the asker may see; all of them when the address names none. */
const maskOf = ({ params }: Call) => numberOf(params.mask ?? '') || -1

/**
 * Rows and underlyings sit in separate branches, and both are present even when empty: the expiry
 * routes send no rows, the others no buckets.
 */
const found = (rows: readonly Instrument[], underlyings: readonly object[] = []) => ({
  status: true,
  result: {
    hits: { hits: rows.map((row) => ({ _source: row })) },
    aggregations: { optsym: { buckets: underlyings } },
  },
})

/** The underlyings of these options, each with its expiries, the next one first. */
function expiriesOf(options: readonly Instrument[]) {
  // Grouped by symbol and exchange together, so the same underlying on two exchanges keeps two
  // lists of expiries. The first row met supplies the description.
  const groups = new Map<string, { row: Instrument; expiries: Map<number, string> }>()
  for (const row of options) {
    const name = `${row.sSymbol} ${row.sExchange}`
    const group = groups.get(name) ?? { row, expiries: new Map<number, string>() }
    groups.set(name, group)
    // All strikes of one day share this key, so a hundred options with one expiry leave a single
    // entry.
    group.expiries.set(row.nExpiryDate, row.nExpiryDate1)
  }
  // Sorted by the seconds, not the text: as text "03JUL2025" would come before "27JUN2025".
  return [...groups.values()].map(({ row, expiries }) => ({
    key: { symbol: row.sSymbol, exchange: row.sExchange, desc: row.sDerivitiveDesc.split('--')[0] },
    optexp: { buckets: [...expiries].sort(([a], [b]) => a - b).map(([, key]) => ({ key })) },
  }))
}

/** Contracts and shares of one symbol; "null" stands for any instrument or expiry, the first letters of one suffice. */
function ofSymbol(call: Call) {
  const { instrument = 'null', expiry = 'null', symbol = '' } = call.params
  const mask = maskOf(call)
  // Unlike the text search, the symbol must match whole, though in any case. An instrument of
  // "OPT" lets through both "OPTSTK" and "OPTIDX", while an expiry must be given in full, as in
  // "29JUL2025".
  return found(
    instruments
      .bySymbol(symbol.toUpperCase())
      .filter(
        (row) =>
          !row.nIsIndex &&
          (mask & row.nMarketSegmentId) !== 0 &&
          (instrument === 'null' || row.sInstrumentName.startsWith(instrument)) &&
          (expiry === 'null' || row.nExpiryDate1 === expiry),
      ),
  )
}

/**
 * Only the underlying's token is known here, not its symbol, so this walks the whole master; the
 * first call of a day has to list every contract. The default mask of -1 has all bits set and
 * shuts out no segment.
 */
const onAsset = ({ params }: Call, mask = -1) =>
  instruments.all.filter(
    (row) =>
      row.nAssetToken === numberOf(params.token) &&
      row.sInstrumentName.startsWith(params.instrument ?? '') &&
      (mask & row.nMarketSegmentId) !== 0,
  )

/**
 * Gives one row per exchange for a share, in the order of the codes asked for; an unknown ISIN
 * adds nothing.
 */
const listings = (body: unknown) =>
  listOf(fieldsOf(body).isin).flatMap((isin) => [...instruments.byIsin(textOf(isin))])

const named = (body: unknown) =>
  listOf(fieldsOf(body).scrips).flatMap((scrip) => {
    const { mkt, token } = fieldsOf(scrip)
    const segment = segmentByApi.get(textOf(mkt))
    // A scrip with an unknown segment name or token drops out, as `flatMap` flattens the empty
    // array away. The answer can be shorter than the request, so rows cannot be matched by
    // position.
    return (segment && instruments.find(segment.id, textOf(token))) ?? []
  })

/** The scrip search, for phones without a master of their own, and the list of indices. */
export const scripSearch = [
  open('GET', `${here}/getScripLookUp/:text/:mask/:skip/:count/:withoutIndices`, (call) =>
    found(
      search({
        text: call.params.text ?? '',
        segments: maskOf(call),
        skip: numberOf(call.params.skip),
        count: Math.min(numberOf(call.params.count), 1000),
      }),
    ),
  ),
  open('GET', `${here}/getDistinctExpiry/:text/OPT/:mask`, (call) =>
    found(
      [],
      expiriesOf(search({ text: `${call.params.text} OPT`, segments: maskOf(call), count: Infinity })),
    ),
  ),
  open('GET', `${here}/getDistinctExpirybyToken/:token/:instrument/:mask`, (call) =>
    found([], expiriesOf(onAsset(call, maskOf(call)))),
  ),
  open('GET', `${here}/getScripbyAssetToken/:token/:instrument`, (call) => found(onAsset(call))),
  ...['getScripFromInstrumentAndExchange', 'getScripFromInstandExchange'].flatMap((query) => [
    open('GET', `${here}/${query}/:instrument/:expiry/:symbol`, ofSymbol),
    open('GET', `${here}/${query}/:instrument/:expiry/:symbol/:mask`, ofSymbol),
  ]),
  open('POST', `${here}/getScripbyISIN`, ({ body }) => ({ status: true, result: listings(body) })),
  open('POST', `${here}/getScripbytokenandMktSegId`, ({ body }) => ({ status: true, result: named(body) })),

  open('GET', `${here}/getIndexDetails`, () => ({
    status: true,
    result: indices.map(({ segment, token, name, symbol }) => ({
      nMarketSegmentId: segment.mask,
      nToken: token,
      sIndex: symbol || name,
      sIndexDesc: name,
      nIsDefaultIndex: symbol ? 1 : 0,
      cIsIndex: 'Y',
    })),
  })),
]
