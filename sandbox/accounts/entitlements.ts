import { segments } from '../market/segments'

const forShares = ['DELIVERY', 'MARGIN', 'MTF', 'SIP']
const forContracts = ['INTRADAY', 'CARRYFORWARD']
const withExits = ['COVER', 'BRACKET']

/** The products that a new client may use, by the exchange's name in requests. */
export const usualProducts = (): Record<string, string[]> => ({
  [segments.nse.api]: ['DELIVERY', 'MARGIN', 'MTF', 'BTST', ...withExits, 'SIP'],
  [segments.bse.api]: forShares,
  [segments.nseFo.api]: [...forContracts, ...withExits],
  [segments.bseFo.api]: forContracts,
  [segments.mcx.api]: [...forContracts, ...withExits],
  [segments.ncdex.api]: forContracts,
  [segments.nseCurrency.api]: [...forContracts, ...withExits],
  [segments.bseCurrency.api]: forContracts,
  [segments.nseCommodity.api]: forContracts,
  [segments.bseCommodity.api]: forContracts,
  [segments.offers.api]: ['OFS'],
})

/** The facilities of a new client; "1" switches one on. */
export const usualFacilities = (): Record<string, string> => ({
  ORDERSLICING: '1',
  POSCONV: '1',
  IPO: '1',
  PLEDGE: '1',
  SIPORSWP: '1',
  MUTUALFUND: '1',
})

export interface DepositoryAccount {
  name: 'CDSL' | 'NSDL'
  /** The depository participant. */
  id: string
  /** Empty when the client has no account. */
  account: string
}

const participants = { CDSL: '12081600', NSDL: 'IN300000' }

export const accountAt = (name: DepositoryAccount['name'], account: string): DepositoryAccount => ({
  name,
  id: participants[name],
  account,
})

export interface NamedProduct {
  sDefaultProductType: string
  sDescription: string
  sRemarks: string
  nDefaultProductSequence: number
}

/** The longest that a good-till-date order stands, unless the client has another limit. */
export const GTD_DAYS = 45

/** In rupees: for one payment by UPI or card, by net banking, one withdrawal, one transfer and a day's transfers. */
export const fundLimits = {
  add: 1_000_000,
  add_NB: 5_000_000,
  withdraw: 1_000_000,
  withdraw_min: 100,
  transfer: 1_000_000,
  dailytransferlimit: 5_000_000,
}

export interface DepositoryRules {
  /** Limits: requests in a day, and rupees in a day and in one request. */
  requests: number
  day: number
  request: number
  /** 1: the depository's own quantity is a limit too. */
  dpCheck: number
  /** The settlement cycle, 1 or 2. */
  settlement: number
  /** The summary for one sale lists the other holdings too. */
  listsAll: boolean
  /** The symbol of a share that the depository's page refuses to release. */
  refuses: string
}

export const usualDepositoryRules = (): DepositoryRules => ({
  requests: 10,
  day: 50_000_000,
  request: 20_000_000,
  dpCheck: 1,
  settlement: 1,
  listsAll: false,
  refuses: '',
})
