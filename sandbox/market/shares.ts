/*
 * Builds the rows of the stock exchanges: first the companies and funds that are known by name,
 * then generated ones that fill the lists. A running number gives each company its ISIN and its
 * tokens, so a change in the order of the companies moves both. The random draws come one after
 * another from seeded sources, so an extra draw changes what all later companies get. Rows for the
 * third exchange are copied from finished NSE rows at the end.
 */
import { chance } from '../random'
import { companies, tradedFunds, type Company } from './companies'
import { instrumentOf } from './contracts'
import type { Instrument } from './instrument'
import { segments } from './segments'

export interface Listing {
  instrument: Instrument
  /** The close of the day before, in rupees. */
  close: number
}

/** Another seed moves the prices; what is listed stays. */
const LASTING = 1

/** The last digit of an ISIN proves the others: letters count as 10 to 35, every second digit is doubled. */
export function isin(body: string): string {
  // Letters become two digits each, so INE turns into 182314 before the sum is taken.
  const digits = [...body].map((sign) => parseInt(sign, 36)).join('')
  // Counted from the right, starting with a doubled digit, because the check digit will still be
  // added behind it. A doubled 7 gives 14 and counts as 5.
  let sum = 0
  for (let i = 0; i < digits.length; i++) {
    const digit = Number(digits[digits.length - 1 - i]) * (i % 2 ? 1 : 2)
    sum += digit > 9 ? digit - 9 : digit
  }
  // For INE035A0101 the sum is 32, so 8 is added. The outer remainder turns a 10 into 0 when the
  // sum ends in 0.
  return `${body}${(10 - (sum % 10)) % 10}`
}

/**
 * Number 5 gives the body INE035A0101. As 7 and 1000 share no factor, a thousand numbers in a row
 * get different digits, and then the letter moves on.
 */
const shareIsin = (number: number) =>
  isin(
    `INE${String((number * 7) % 1000).padStart(3, '0')}${String.fromCharCode(65 + (Math.floor(number / 1000) % 26))}0101`,
  )

const first =
  'Aravali|Bhavani|Chandra|Deccan|Ekta|Gokul|Himgiri|Indus Valley|Jamuna|Kaveri|Lakshya|Malabar|Narmada|Omkar|Panchvati|Ratnagiri|Sahyadri|Tapti|Udaan|Vindhya|Yamuna|Zenobia|Agastya|Brahmaputra|Coramandal|Dhruva|Girnar|Harsha|Ishan|Jyotirmay|Kalinga|Lotus Lake|Mandakini|Nilgiri|Oriental Star|Parijat|Rudraksh|Satpura|Trinetra|Utkarsh Hills|Varun Valley|Windmere|Anantara|Balaji Coast|Charminar'.split(
    '|',
  )
const trade =
  'Agro|Alloys|Auto Parts|Biotech|Cables|Castings|Ceramics|Chemicals|Cotton Mills|Dairy|Electronics|Engineering|Estates|Exports|Fabrics|Finvest|Foods|Forgings|Glass|Granites|Holdings|Hotels|Infra|Jewels|Laboratories|Logistics|Motors|Organics|Packaging|Paper|Petrochem|Pipes|Plantations|Plastics|Polymers|Power|Remedies|Retail|Softech|Spinners|Steels|Sugars|Tea|Textiles|Tyres'.split(
    '|',
  )

/** Companies that exist only here; they fill the lists as the many small ones do in life. */
function* smallCompanies(): Generator<Company> {
  const luck = chance('small companies', LASTING)
  const seen = new Set([...companies, ...tradedFunds].map(({ symbol }) => symbol))
  for (const what of trade)
    for (const who of first) {
      // Indus Valley and Auto Parts become INDUSVAUTO: six letters at most from the first name and
      // four from the second.
      const stem = (
        who.replace(/[^A-Z]/gi, '').slice(0, 6) + what.replace(/[^A-Z]/gi, '').slice(0, 4)
      ).toUpperCase()
      let symbol = stem
      // Different names can shorten to the same stem, and a stem could match a known symbol; the
      // later one then gets 2, 3 and so on.
      for (let i = 2; seen.has(symbol); i++) symbol = `${stem}${i}`
      seen.add(symbol)
      // Both parts are multiples of 0.05. The exponent is drawn evenly, so low prices are more
      // frequent than high ones.
      const price = Math.round(20 * Math.exp(luck.between(0, 4.6))) / 20 + luck.whole(0, 400) / 20
      yield {
        symbol,
        name: `${who} ${what}`,
        sector: 'SERVICES',
        price: Number(price.toFixed(2)),
        lot: 0,
        weight: 0,
      }
    }
}

const measures = ['GSM STAGE I', 'ASM STAGE I', 'ASM STAGE II', 'ASM STAGE IV', 'ESM STAGE I']

export function listShares(): Listing[] {
  const luck = chance('shares', LASTING)
  const listings: Listing[] = []
  const list = (company: Company, number: number, known: boolean) => {
    const { symbol, name, price, lot } = company
    // What the market says the whole company is worth, in rupees.
    const worth = known
      ? Math.exp(luck.between(24.5, 28)) * (1 + company.weight / 3)
      : Math.exp(luck.between(18.5, 24))
    const capital = Math.round(worth / price / 1000) * 1000
    const common = {
      sSymbol: symbol,
      sInstrumentName: 'EQUITIES',
      sISINCode: shareIsin(number),
      sSecurityDesc: name,
      nPriceTick: price >= 10_000 ? 50 : 5,
      nIssuedCapital: capital,
      nFIILimit: luck.pick([24, 49, 74, 100]),
      nNRILimit: luck.pick([10, 24]),
      nFOExists: lot ? 1 : 0,
      nMaxSingleTransactionQty: Math.max(100, Math.round(capital / 2000)),
      nSequenceNo: number,
    }
    // Known companies stop at the first condition and use up no draw; about four in a hundred of
    // the others are put under a measure.
    const watched = known || luck.next() > 0.04 ? '' : luck.pick(measures)
    const onNse = known || luck.next() < 0.7
    if (onNse) {
      const series = known ? 'EQ' : watched || luck.next() < 0.06 ? 'BE' : luck.next() < 0.12 ? 'SM' : 'EQ'
      // A lot in series SM is worth roughly a lakh: at a price of 25 it holds 4000 shares, and
      // never fewer than 100.
      listings.push({
        close: price,
        instrument: instrumentOf(segments.nse, {
          ...common,
          nToken: 100 + number * 7,
          sSeries: series,
          nRegularLot: series === 'SM' ? Math.max(100, Math.round(1000 / price) * 100) : 1,
          sDerivitiveDesc: `${name}--${symbol} ${series}`,
          sSurvMeasureDescription: watched,
        }),
      })
    }
    if (symbol === 'BSE') return
    const group = known ? 'A' : watched ? 'T' : luck.pick(['B', 'B', 'B', 'X'])
    // The close stays within 0.04 per cent of the NSE price before rounding to 0.05, so 100 ends
    // between 99.95 and 100.05.
    listings.push({
      close: Number((Math.round((price * luck.between(0.9996, 1.0004)) / 0.05) * 0.05).toFixed(2)),
      instrument: instrumentOf(segments.bse, {
        ...common,
        nToken: 500_000 + number * 3,
        sSeries: group,
        sDerivitiveDesc: `${name}--${symbol} ${group}`,
        sSurvMeasureDescription: watched,
      }),
    })
  }
  const known = [...companies, ...tradedFunds]
  known.forEach((company, number) => list(company, number, true))
  let number = known.length
  for (const company of smallCompanies()) list(company, number++, false)
  return [...listings, ...listings.flatMap(onMsx)]
}

/**
 * The last twelve companies that have a lot but no weight. This set is filled while the module
 * loads, so listShares may be called only after that.
 */
const alsoOnMsx = new Set(
  companies
    .filter(({ lot, weight }) => lot && !weight)
    .slice(-12)
    .map(({ symbol }) => symbol),
)

/** The third stock exchange lists a few shares of the first, under the same tokens. */
function onMsx({ instrument, close }: Listing): Listing[] {
  // Only NSE rows pass; without this test the BSE row of the same company would add a second copy.
  if (instrument.nSegmentId !== segments.nse.id || !alsoOnMsx.has(instrument.sSymbol)) return []
  return [{ close, instrument: instrumentOf(segments.msx, instrument) }]
}
