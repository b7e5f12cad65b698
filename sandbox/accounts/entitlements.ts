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
