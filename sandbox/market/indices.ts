/*
 * Builds the table of indices once, when the module loads, from the list of companies. Groups are
 * cut from that list by weight, sector or position, and `weighted` turns each into shares of 100
 * per cent. `indexRule` uses these shares to move an index with its members' prices, while one
 * without members wanders by itself. `indexMaster` sends the table in the order it has here.
 */
import { companies, type Company, type Sector } from './companies'
import { segments, type Segment } from './segments'

export interface Index {
  segment: Segment
  /**
   * Unique only together with the segment, which is why `indexRule` compares both.
   */
  token: number
  name: string
  /** The symbol of its futures and options; empty when there are none. */
  symbol: string
  /**
   * The value when each member stands at its company's price, as the parts then add up to 1. If
   * all of them rise by 1%, NIFTY 50 goes from 22097.45 to about 22318.42.
   */
  close: number
  /** Companies and their share in the index, in per cent; none when it moves by itself. */
  members: readonly { company: Company; weight: number }[]
}

/**
 * `filter` makes a new array, so sorting it leaves the order of `companies` alone, on which the
 * slices by position depend.
 */
const byWeight = companies.filter(({ weight }) => weight).sort((a, b) => b.weight - a.weight)

/**
 * Scales the members to a sum of 100: weights of 3 and 1 become 75 and 25. A company without a
 * weight counts as 0.4 with a lot or 0.15 without, plus a trace of its price, so 0.402 for one
 * with a lot at 2000. The price is added only in that case, since `+` binds tighter than `||`.
 */
function weighted(members: readonly Company[]): Index['members'] {
  const share = ({ weight, price, lot }: Company) => weight || (lot ? 0.4 : 0.15) + price / 1e6
  const total = members.reduce((sum, company) => sum + share(company), 0)
  return members.map((company) => ({ company, weight: (100 * share(company)) / total }))
}

/**
 * Takes the first thirty in the order of `companies`, not the heaviest, and several sectors share
 * that limit.
 */
const sectors = (...wanted: Sector[]) =>
  weighted(companies.filter(({ sector }) => wanted.includes(sector)).slice(0, 30))
/**
 * Keeps the order of `companies`, so moving a company there can move it into or out of the indices
 * sliced from this.
 */
const rest = companies.filter(({ weight }) => !weight)

const nse = (token: number, name: string, close: number, members: Index['members'], symbol = ''): Index => ({
  segment: segments.nse,
  token,
  name,
  symbol,
  close,
  members,
})
/**
 * `segment` has to follow the spread, or the one from `nse` would win.
 */
const bse = (token: number, name: string, close: number, members: Index['members'], symbol = ''): Index => ({
  ...nse(token, name, close, members, symbol),
  segment: segments.bse,
})

/**
 * Has no companies behind it, so its price wanders by itself from `close`.
 */
const commodities = (segment: Segment, token: number, name: string, close: number, symbol = ''): Index => ({
  ...nse(token, name, close, [], symbol),
  segment,
})

export const indices: readonly Index[] = [
  nse(26000, 'NIFTY 50', 22097.45, weighted(byWeight.slice(0, 50)), 'NIFTY'),
  nse(
    26009,
    'NIFTY BANK',
    48158.3,
    weighted(companies.filter(({ sector }) => sector === 'BANK').slice(0, 12)),
    'BANKNIFTY',
  ),
  nse(26013, 'NIFTY NEXT 50', 54871.6, weighted(rest.filter(({ lot }) => lot).slice(0, 50)), 'NIFTYNXT50'),
  nse(26037, 'NIFTY FINANCIAL SERVICES', 21512.85, sectors('BANK', 'FINANCE'), 'FINNIFTY'),
  nse(26074, 'NIFTY MIDCAP SELECT', 10618.4, weighted(rest.slice(20, 45)), 'MIDCPNIFTY'),
  nse(26004, 'NIFTY 100', 22461.9, weighted([...byWeight, ...rest.slice(0, 50)])),
  nse(26012, 'NIFTY 200', 12071.35, weighted(companies.slice(0, 200))),
  nse(26005, 'NIFTY 500', 19884.2, weighted(companies)),
  nse(26011, 'NIFTY MIDCAP 100', 47921.75, weighted(rest.slice(50, 150))),
  nse(26032, 'NIFTY SMALLCAP 100', 15612.1, weighted(rest.filter(({ lot }) => !lot))),
  nse(26008, 'NIFTY IT', 37284.55, sectors('IT')),
  nse(26029, 'NIFTY AUTO', 18683.9, sectors('AUTO')),
  nse(26021, 'NIFTY FMCG', 56918.25, sectors('FMCG')),
  nse(26023, 'NIFTY PHARMA', 17427.6, sectors('PHARMA')),
  nse(26030, 'NIFTY METAL', 7842.15, sectors('METAL')),
  nse(26018, 'NIFTY REALTY', 857.3, sectors('REALTY')),
  nse(26031, 'NIFTY MEDIA', 2403.7, sectors('MEDIA')),
  nse(26020, 'NIFTY ENERGY', 35714.45, sectors('ENERGY', 'POWER')),
  nse(26019, 'NIFTY INFRASTRUCTURE', 7593.8, sectors('CAPITAL GOODS', 'TELECOM', 'CEMENT')),
  nse(26062, 'NIFTY HEALTHCARE INDEX', 11318.65, sectors('PHARMA', 'HEALTHCARE')),
  nse(26061, 'NIFTY CONSUMER DURABLES', 31127.4, sectors('CONSUMER')),
  nse(26017, 'INDIA VIX', 13.79, []),
  bse(19000, 'SENSEX', 73327.94, weighted(byWeight.slice(0, 30)), 'SENSEX'),
  bse(
    19012,
    'BANKEX',
    54129.37,
    weighted(companies.filter(({ sector }) => sector === 'BANK').slice(0, 10)),
    'BANKEX',
  ),
  bse(47, 'SENSEX 50', 23172.18, weighted(byWeight.slice(0, 50)), 'SENSEX50'),
  bse(2, 'BSE 100', 22846.1, weighted([...byWeight, ...rest.slice(0, 50)])),
  bse(3, 'BSE 200', 10041.63, weighted(companies.slice(0, 200))),
  bse(17, 'BSE 500', 32419.92, weighted(companies)),
  bse(80, 'BSE MIDCAP', 37864.51, weighted(rest.slice(50, 150))),
  bse(81, 'BSE SMALLCAP', 44512.08, weighted(rest.filter(({ lot }) => !lot))),
  bse(7, 'BSE IT', 38017.44, sectors('IT')),
  bse(42, 'BSE AUTO', 42816.73, sectors('AUTO')),
  bse(9, 'BSE FMCG', 20384.26, sectors('FMCG')),
  bse(10, 'BSE HEALTHCARE', 32917.85, sectors('PHARMA', 'HEALTHCARE')),
  bse(35, 'BSE METAL', 26844.39, sectors('METAL')),
  bse(37, 'BSE OIL & GAS', 23861.57, sectors('ENERGY')),
  bse(36, 'BSE POWER', 6022.9, sectors('POWER')),
  commodities(segments.mcxSpot, 351, 'MCXBULLDEX', 16284.5, 'MCXBULLDEX'),
  commodities(segments.mcxSpot, 352, 'MCXMETLDEX', 14937.2),
  commodities(segments.ncdexSpot, 451, 'AGRIDEX', 2513.4),
  bse(43, 'BSE REALTY', 6537.12, sectors('REALTY')),
]
