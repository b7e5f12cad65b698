import { companies, tradedFunds } from '../market/companies'
import type { Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { segmentByApi, segments } from '../market/segments'
import { chance } from '../random'

/** A company as those know it who write about it. It is the same one wherever its shares are traded. */
export interface Firm {
  isin: string
  name: string
  symbol: string
  /** "Capital Goods" */
  sector: string
  /** The price around which its share wanders, in rupees. */
  homePrice: number
  shares: number
  nse?: Instrument
  bse?: Instrument
}

const titled = (text: string) =>
  /^(IT|FMCG)$/.test(text) ? text : text.toLowerCase().replace(/\b[a-z]/g, (letter) => letter.toUpperCase())

const sectorOf = new Map(companies.map(({ symbol, sector }) => [symbol, titled(sector)]))
const funds = new Set(tradedFunds.map(({ symbol }) => symbol))

const smallSectors = ['Chemicals', 'Consumer', 'Healthcare', 'Services', 'Textiles']

const detailsOf = (row: Instrument): Firm => ({
  isin: row.sISINCode,
  name: row.sSecurityDesc,
  symbol: row.sSymbol,
  sector: sectorOf.get(row.sSymbol) ?? chance(`sector ${row.sISINCode}`).pick(smallSectors),
  homePrice: instruments.homePrice(row),
  shares: row.nIssuedCapital,
})

const byIsin = new Map<string, Firm>()
for (const place of ['nse', 'bse'] as const)
  for (const row of instruments.lasting) {
    if (row.nSegmentId !== segments[place].id || !row.sISINCode || funds.has(row.sSymbol)) continue
    byIsin.set(row.sISINCode, { ...(byIsin.get(row.sISINCode) ?? detailsOf(row)), [place]: row })
  }

export const firms: readonly Firm[] = [...byIsin.values()]

const bySymbol = new Map(firms.map((firm) => [firm.symbol, firm]))
export const firmOfSymbol = (symbol: string): Firm | undefined => bySymbol.get(symbol)

/** Those that everybody has heard of. */
export const knownFirms: readonly Firm[] = companies.flatMap(({ symbol }) => firmOfSymbol(symbol) ?? [])

/** The company behind a share, or behind what a future or an option is about; nothing for anything else. */
export function firmOf(instrument: Instrument): Firm | undefined {
  const share = instruments.underlying(instrument) ?? instrument
  return byIsin.get(share.sISINCode)
}

/** By the name of a segment, "NSE_EQ", and a token there. */
export function firmAt(segment: string, token: string): Firm | undefined {
  const place = segmentByApi.get(segment)
  const instrument = place && instruments.find(place.id, token)
  return instrument && firmOf(instrument)
}

export const shareOf = ({ nse, bse }: Firm): Instrument => {
  const share = nse ?? bse
  if (!share) throw new Error('A company without a share')
  return share
}
