import { instrumentOf, type Factors, type Underlying } from './contracts'
import { datedExpiries } from './expiries'
import { segments, type Segment } from './segments'
import type { Listing } from './shares'
import { strikeStep } from './strikes'

interface Commodity {
  symbol: string
  name: string
  price: number
  lot: number
  tick: number
  unit: string
  /** Day of the month on which its contracts end, and how many months lie between them. */
  day: number
  step: number
  months: number
  /** Options are traded on this many of its futures. */
  options: number
}

// symbol | name | price | lot | tick | unit | day | step | months | options
const table = (rows: string): Commodity[] =>
  rows
    .trim()
    .split('\n')
    .map((row) => {
      const [symbol = '', name = '', price, lot, tick, unit = '', day, step, months, options] = row.split('|')
      return {
        symbol,
        name,
        unit,
        price: Number(price),
        lot: Number(lot),
        tick: Number(tick),
        day: Number(day),
        step: Number(step),
        months: Number(months),
        options: Number(options),
      }
    })

const metalsAndEnergy = table(`
GOLD|Gold 1 kg|62480|100|1|10 GRAMS|5|2|6|2
GOLDM|Gold Mini 100 g|62310|10|1|10 GRAMS|5|1|3|3
GOLDGUINEA|Gold Guinea 8 g|50240|8|1|8 GRAMS|28|1|4|2
GOLDPETAL|Gold Petal 1 g|6265|1|1|GRAMS|28|1|4|0
SILVER|Silver 30 kg|72610|30|1|KG|5|2|5|2
SILVERM|Silver Mini 5 kg|72540|5|1|KG|28|2|4|2
SILVERMIC|Silver Micro 1 kg|72535|1|1|KG|28|2|4|0
CRUDEOIL|Crude Oil 100 barrels|6037|100|1|BARRELS|19|1|6|3
CRUDEOILM|Crude Oil Mini 10 barrels|6038|10|1|BARRELS|19|1|6|2
NATURALGAS|Natural Gas 1,250 mmBtu|211.4|1250|0.1|MMBTU|26|1|5|3
NATGASMINI|Natural Gas Mini 250 mmBtu|211.5|250|0.1|MMBTU|26|1|5|2
COPPER|Copper 2,500 kg|721.35|2500|0.05|KG|29|1|5|2
ZINC|Zinc 5,000 kg|221.7|5000|0.05|KG|29|1|5|2
ZINCMINI|Zinc Mini 1,000 kg|221.75|1000|0.05|KG|29|1|5|0
LEAD|Lead 5,000 kg|182.4|5|0.05|KG|29|1|5|0
LEADMINI|Lead Mini 1,000 kg|182.45|1000|0.05|KG|29|1|5|0
ALUMINIUM|Aluminium 5,000 kg|202.95|5000|0.05|KG|29|1|5|0
ALUMINI|Aluminium Mini 1,000 kg|202.9|1000|0.05|KG|29|1|5|0
NICKEL|Nickel 1,500 kg|1424.6|1500|0.1|KG|29|1|3|0
MENTHAOIL|Mentha Oil 360 kg|918.3|360|0.1|KG|29|1|4|0
COTTONCNDY|Cotton 48 candy|55640|48|20|CANDY|29|2|4|0
`)

const crops = table(`
GUARSEED10|Guar Seed 10 MT|5342|50|1|QUINTAL|20|1|5|2
GUARGUM5|Guar Gum 5 MT|10284|50|1|QUINTAL|20|1|5|1
CASTOR|Castor Seed|5878|50|2|QUINTAL|20|1|5|0
DHANIYA|Coriander|7412|50|2|QUINTAL|20|1|5|0
JEERAUNJHA|Jeera|29480|30|5|QUINTAL|20|1|5|0
TMCFGRNZM|Turmeric|13262|50|2|QUINTAL|20|2|4|0
COCUDAKL|Cotton Seed Oilcake|2638|100|1|QUINTAL|20|1|5|1
KAPAS|Kapas|1547.5|4|0.5|20 KG|30|2|3|0
STEEL|Steel Long|46310|10|10|MT|20|1|5|0
ISABGOL|Isabgol Seed|14220|30|5|QUINTAL|20|1|4|0
BARLEYJPR|Barley|1985|100|0.5|QUINTAL|20|1|4|0
`)

const factors: Record<string, Factors> = {
  // A lot of 8 grams, priced per 8 grams.
  GOLDGUINEA: { nPriceDen: 8, sQtyUnit: 'GRAMS' },
  // A lot of 5 tonnes, priced per kilogram.
  LEAD: { nAVMBuyMargin: 1000, sQtyUnit: 'MT' },
  // A lot of 4 tonnes, priced per 20 kilograms.
  KAPAS: { nPriceNum: 50, sQtyUnit: 'MT' },
}

const withSpread = ['SILVERM', 'NATGASMINI', 'CASTOR']

const spotRow = (
  segment: Segment,
  { symbol, name, price, tick, unit }: Commodity,
  token: number,
): Listing => ({
  close: price,
  instrument: instrumentOf(segment, {
    nToken: token,
    sSymbol: symbol,
    sInstrumentName: segment === segments.mcxSpot ? 'MCXFUTSPT' : 'NCDEXSPOT',
    nPriceTick: Math.round(tick * segment.locator),
    sQtyUnit: unit,
    sDerivitiveDesc: `${name}--${symbol} SPOT`,
    nFOExists: 1,
  }),
})

/** `share` is the part of the usual months and strikes that this exchange lists. */
const tradedOn = (segment: Segment, commodities: readonly Commodity[], firstToken: number, share = 1) =>
  commodities.map(
    ({ symbol, name, price, lot, tick, unit, day, step, months, options }, index): Underlying => ({
      segment,
      symbol,
      name,
      price,
      lot,
      tick,
      unit,
      factors: factors[symbol],
      assetToken: firstToken + index,
      kind: 'COM',
      optionKind: 'FUT',
      freeze: lot * 100,
      futures: (now) => datedExpiries(now, day, Math.ceil(months * share), step),
      spreads: share === 1 && withSpread.includes(symbol) ? 1 : 0,
      options: {
        // Options end a few days before the future they are written on.
        expiries: (now) => datedExpiries(now, Math.max(1, day - 4), options, step),
        step: strikeStep(price, 0.008),
        strikes: Math.round(40 * share),
      },
    }),
  )

const MCX_TOKENS = 301
const NCDEX_TOKENS = 401

export const commodityListings = (): Listing[] => [
  ...metalsAndEnergy.map((commodity, index) => spotRow(segments.mcxSpot, commodity, MCX_TOKENS + index)),
  ...crops.map((commodity, index) => spotRow(segments.ncdexSpot, commodity, NCDEX_TOKENS + index)),
]

export const commodityUnderlyings = (): Underlying[] => [
  ...tradedOn(segments.mcx, metalsAndEnergy, MCX_TOKENS),
  ...tradedOn(segments.ncdex, crops, NCDEX_TOKENS),
  // The stock exchanges list a few of the same commodities.
  ...tradedOn(segments.nseCommodity, metalsAndEnergy.slice(0, 10), MCX_TOKENS, 0.5),
  ...tradedOn(segments.bseCommodity, metalsAndEnergy.slice(0, 9), MCX_TOKENS, 0.4),
]
