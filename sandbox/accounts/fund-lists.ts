/** A mutual-fund scheme as the lists show it; orders and analytics know it by the same two codes. */
export interface Scheme {
  scheme_code: string
  text_scheme_code: string
  scheme_name: string
  scheme_type: string
  amc_code: string
  option_name: string
  exchange_code: number
  nav: number
  min_purchase_amount_for_new_investors: number
}

const rows = `Bluechip Equity|EQUITY|DECCAN|Growth|84.21
Midcap Opportunities|EQUITY|DECCAN|Growth|152.77
Small Company|EQUITY|HILLTOP|Growth|118.03
Flexi Cap|EQUITY|HILLTOP|Growth|61.48
Nifty 50 Index|EQUITY|COAST|Growth|196.35
Tax Saver|ELSS|COAST|Growth|937.12
Balanced Advantage|HYBRID|DECCAN|Growth|58.9
Corporate Bond|DEBT|COAST|Growth|29.64
Gilt|DEBT|HILLTOP|Growth|71.05
Liquid|LIQUID|DECCAN|Growth|3421.6
Overnight|LIQUID|COAST|IDCW|1000.4
Gold Savings|OTHERS|HILLTOP|Growth|23.17`

export const schemes: readonly Scheme[] = rows.split('\n').map((row, i) => {
  const [name = '', type = '', house = '', option = '', nav] = row.split('|')
  return {
    scheme_code: `${house}-${101 + i}`,
    text_scheme_code: String(20_101 + i),
    scheme_name: `${house[0]}${house.slice(1).toLowerCase()} ${name} Fund - ${option}`,
    scheme_type: type,
    amc_code: house,
    option_name: option,
    exchange_code: 1,
    nav: Number(nav),
    min_purchase_amount_for_new_investors: type === 'ELSS' ? 500 : 1000,
  }
})

/** The mutual-fund counterpart of a watchlist. */
export interface FundList {
  id: string
  /** Empty for lists that everybody sees. */
  owner: string
  name: string
  schemes: Scheme[]
}

const lists = new Map<string, FundList>()
let count = 0

export const fundLists = {
  add(owner: string, name: string, content: Scheme[]): FundList {
    const list = { id: String(++count), owner, name, schemes: content }
    lists.set(list.id, list)
    return list
  },
  of: (owner: string): FundList[] => [...lists.values()].filter((list) => list.owner === owner),
  find: (id: string): FundList | undefined => lists.get(id),
  remove: (id: string): boolean => lists.delete(id),
  reset(): void {
    lists.clear()
    count = 0
    fundLists.add('', 'TOP FUNDS', schemes.slice(0, 6))
  },
}
