/*
 * Builds the answers about one company, from its offices and directors to its owners, trading
 * volumes and financial score. Most routes go through aboutCompany, which hands over the firm, and
 * a small function turns that firm into rows with the field names the client reads. Averages and
 * volumes share one window of daily prices that ends with today. The listing route looks up the
 * firm itself, because it answers with a single record and not with a list.
 */
import { clock, DAY, momentOf, spelledDay } from '../../clock'
import { latestYear } from '../../corporate/actions'
import { characterOf, faceValueOf, yearlyEarningsOf } from '../../corporate/figures'
import { firmAt, shareOf, type Firm } from '../../corporate/firms'
import { fundsHolding, ownersOf } from '../../corporate/holders'
import { directorsOf, officesOf } from '../../corporate/people'
import { navDay } from '../../corporate/schemes'
import { indices } from '../../market/indices'
import type { Instrument } from '../../market/instrument'
import { prices } from '../../market/prices'
import { segments } from '../../market/segments'
import { chance } from '../../random'
import { aboutCompany, company, corporate, decimal, record, type Row } from './reply'

/**
 * The window is counted in calendar days and includes today: for 31 days it starts 30 days before
 * 15:30 of today.
 */
const dailyCloses = (share: Instrument, days: number) => {
  const end = momentOf(clock.today(), '15:30')
  // The upper bound is just past the end of trading or the present moment, whichever comes first,
  // so nothing later than now is asked for.
  return prices.history(share, end - (days - 1) * DAY, Math.min(end + 1, clock.now()), DAY)
}

/**
 * A company that is not listed on the chosen exchange has no share here and gets an empty list.
 */
function averages(share: Instrument | undefined): Row[] {
  if (!share) return []
  const closes = dailyCloses(share, 200).map(({ open }) => open)
  const average = (days: number) => {
    // The sum is divided by the number of prices found, not by the days asked for. With 120
    // prices, the averages for 150 and 200 days are both the mean of those same 120.
    const last = closes.slice(-days)
    return decimal(last.reduce((sum, price) => sum + price, 0) / last.length)
  }
  return [
    Object.fromEntries([15, 20, 30, 50, 100, 150, 200].map((days) => [`avg_${days}days`, average(days)])),
  ]
}

/**
 * Delivered amounts are the traded volumes times a fraction drawn under a key made from the ISIN.
 * Even the highest, 0.65 * 1.03, stays below one, so delivery cannot exceed the volume it belongs
 * to.
 */
function volumes(firm: Firm): Row {
  const share = shareOf(firm)
  const past = dailyCloses(share, 31).map(({ volume }) => volume)
  // An empty list has the mean 0, because the divisor falls back to 1.
  const mean = (list: readonly number[]) => list.reduce((sum, one) => sum + one, 0) / (list.length || 1)
  const delivered = chance(`delivery ${firm.isin}`).between(0.25, 0.65)
  // The last entry stands for the current day and is left out of the past figures. That is why 31
  // days are fetched: 30 remain for the longest mean, and the five before the last make the short
  // one.
  const [before, five, thirty] = [past.at(-2) ?? 0, mean(past.slice(-6, -1)), mean(past.slice(0, -1))]
  return {
    vol: decimal(prices.quote(share).volume),
    vol_prev: decimal(before),
    vol_5dayavg: decimal(five),
    vol_30dayavg: decimal(thirty),
    del_prev: decimal(before * delivered),
    del_5dayavg: decimal(five * delivered * 0.98),
    del_30dayavg: decimal(thirty * delivered * 1.03),
  }
}

function health(firm: Firm): Row {
  const { growth: grows, margin, debt } = characterOf(firm)
  // Growth and margin raise the score from a base of 45 and debt lowers it, within 8 to 95. Growth
  // 0.1, margin 0.15 and debt 0.5 give 45 + 15 + 18 - 11 = 67.
  const score = Math.round(Math.min(95, Math.max(8, 45 + grows * 150 + margin * 120 - debt * 22)))
  const words = ['Weak', 'Below Average', 'Good', 'Excellent']
  // Bands are 25 points wide and include their upper end: 25 is still Weak and 26 is Below
  // Average. A score of 67 gives floor(66 / 25) = 2, which is Good.
  return { TotalScore: score, HealthStatus: words[Math.min(3, Math.floor((score - 1) / 25))] }
}

/**
 * The head office repeats the registered one, and the registrar is the same for every firm. A dash
 * fills the fields that have no value.
 */
function background(firm: Firm): Row {
  const { street, city, pin, phone, site, auditor } = officesOf(firm)
  return {
    Reg_address_l: street,
    Reg_address_2: '-',
    Reg_City: city,
    Reg_Pin: pin,
    HO_address_1: street,
    HO_address_2: '-',
    HO_address_3: '-',
    HO_city: city,
    HO_pin: pin,
    HO_tell: phone,
    HO_Fax: '-',
    HO_Email: 'investors@practice.example',
    HO_Website: site,
    RegistrarName: 'Practice Registry Services',
    Registr_address_1: '7 Harbour Street',
    Registr_address_2: 'Mumbai 400001',
    Registr_address_3: '-',
    Registr_address_4: '-',
    Registr_tell: '022-00000001',
    Registr_Fax: '-',
    Registr_Email: 'registry@practice.example',
    Registr_WebSite: 'https://registry.practice.example',
    Auditor: auditor,
  }
}

const directors = (firm: Firm) =>
  directorsOf(firm).map(({ name, title, isExecutive, studied, pay }) => ({
    DirectorName: name,
    DirectorDesignation: title,
    ExecutiveStatus: isExecutive ? 'Executive' : 'Non Executive',
    Year: String(latestYear(firm)),
    Qualification: studied,
    Remuneration: decimal(pay),
  }))

function owners(firm: Firm): Row {
  const { promoters, foreign, funds, others } = ownersOf(firm)
  return {
    PromoterHolding: decimal(promoters),
    FIIHolding: decimal(foreign),
    MutualFundHolding: decimal(funds),
    Others: decimal(others),
  }
}

/**
 * The size of a scheme is kept in crore, hence the factor of 1e7, while a holding is valued as
 * shares times the closing price.
 */
const fundRows = (firm: Firm) =>
  fundsHolding(firm).map(({ scheme, shares, percent }) => ({
    SchemeName: scheme.name,
    InvDate: spelledDay(navDay()),
    // Both in rupees.
    TotalNav: decimal(scheme.size * 1e7),
    MarketValue: decimal(shares * prices.close(shareOf(firm))),
    NoOfShares: String(shares),
    PercHolding: decimal(percent),
  }))

/**
 * Members are matched by symbol, so the firm and the index need not share the same company object.
 * A firm in no index gets an empty list.
 */
const groupsOf = ({ symbol }: Firm) =>
  indices.filter(({ members }) => members.some(({ company: member }) => member.symbol === symbol))

export const routes = [
  aboutCompany(`${company}/GetCompanyBackgroundData`, (firm) => [background(firm)]),
  aboutCompany(`${company}/GetCompanySectorData`, ({ sector }) => [{ Sector_Names: sector }]),
  aboutCompany(`${company}/GetCompanyExchangeData`, ({ nse, bse }) =>
    [nse && 'NSE', bse && 'BSE'].filter(Boolean).map((name) => ({ Sector_Names: name })),
  ),
  aboutCompany(`${company}/GetBoardofDirectorData`, directors),
  aboutCompany(`${company}/GetCompanyHistory`, (firm) => [
    {
      memo: `${firm.name} is a company of the ${firm.sector} sector. Its shares have a face value of Rs. ${faceValueOf(firm)} and are traded as ${firm.symbol}. In the year that ended in March ${latestYear(firm)} it had sales of Rs. ${decimal(yearlyEarningsOf(firm, latestYear(firm), 'C').sales)} crore.`,
    },
  ]),
  /** One record here, where all others are lists. */
  corporate(`${company}/GetCompanyListingInformation`, ({ params }) => {
    const firm = firmAt(params.segment ?? '', params.token ?? '')
    // An unknown token has to leave here, since the record below reads fields of the firm.
    if (!firm) return record(undefined)
    return record({
      ListingInformationlist2: {
        ListingInformation2: {
          symbol: firm.nse?.sSymbol ?? '-',
          sc_code: String(firm.bse?.nToken ?? '-'),
          sc_group: firm.bse?.sSeries ?? '-',
          isin: firm.isin,
          sect_name: firm.sector,
        },
      },
      ListingInformationlist: {
        ListingInformation: groupsOf(firm).map(({ name }) => ({ groupname: name })),
      },
    })
  }),

  aboutCompany(`${company}/GetShareHoldingPatternData`, (firm) => [owners(firm)]),
  aboutCompany(`${company}/-/-/GetCompanyWiseMFHolding`, fundRows),
  /** The segment whose prices are averaged stands in the query. */
  aboutCompany(`${company}/GetMovingAverage`, ({ nse, bse }, _params, { exchange_src }) =>
    averages(exchange_src === segments.bse.api ? bse : nse),
  ),
  aboutCompany(`${company}/GetHealthTotalScore`, (firm) => [health(firm)]),
  aboutCompany(`${company}/GetVolumeVSDelivery`, (firm) => [volumes(firm)]),
]
