import type { Alert } from '../exchange/alerts'
import type { Cart } from '../exchange/carts'
import { emptyLedger, type Ledger } from '../exchange/ledger'
import { segments } from '../market/segments'
import {
  accountAt,
  GTD_DAYS,
  usualDepositoryRules,
  usualFacilities,
  usualProducts,
  type DepositoryAccount,
  type DepositoryRules,
  type NamedProduct,
} from './entitlements'
import type { Notice } from './notices'

export interface Bank {
  id: string
  name: string
  account: string
  ifsc: string
  /** The only product that the account serves; all of them when missing. */
  product?: string
  /** Money may come from it, but not be paid out to it. */
  payInOnly?: boolean
}

/** Somebody who can sign in, with their account. */
export interface Client {
  userId: string
  /** Another name to sign in with. */
  aliasId: string
  name: string
  email: string
  mobile: string
  pan: string
  address: string
  /** Date of birth, "14-08-1988". */
  born: string
  /** The client's number in the back office. */
  code: string
  banks: Bank[]
  /** Where holdings lie; new shares may go to another account. */
  depository: DepositoryAccount
  otherDepositories: DepositoryAccount[]
  /** Without one every sale out of the holdings needs the depository's authorisation. */
  powerOfAttorney: boolean
  /** Sales of margin-funded shares need that authorisation too. */
  edisForMtf: boolean
  depositoryRules: DepositoryRules
  guest: boolean
  password: string
  /** Empty until it is set. */
  mpin: string
  /** What password and M-PIN were before, the latest first. */
  formerPasswords: string[]
  formerMpins: string[]
  /** Fingerprint or face may stand for the M-PIN. */
  biometrics: boolean
  /** Devices on which a full login went through. */
  devices: Set<string>
  secondFactor: 'OTP' | 'TOTP' | 'TOTP_OPT'
  /** An authenticator is set up. */
  totp: boolean
  /** A key for an authenticator was handed out. It counts from the first correct code. */
  totpOffered: boolean
  wrongPasswords: number
  wrongMpins: number
  passwordExpired: boolean
  mpinExpired: boolean
  suspended: boolean
  /** Asks before a second device signs in. */
  oneSessionOnly: boolean
  /** The segments in which the client may trade, as a sum of their masks. */
  segments: number
  /** The products that the login offers, by exchange. */
  products: Record<string, string[]>
  /** The broker's own names for products. */
  dynamicProducts: NamedProduct[]
  facilities: Record<string, string>
  /** How long a good-till-date order may stand; 0 when the client has no such orders. */
  gtdDays: number
  maxOrderSlices: number
  /** How funds may be held: 0 in demat form, 1 on paper, 2 both. */
  fundMode: number
  /** The sides that an equity SIP may have. */
  sipSides: string[]
  /** Today's delivery purchases are listed among the holdings at once. */
  holdsPurchases: boolean
  /** A client who isn't "ACTIVE" can sign in, but not trade. */
  userStatus: string
  notices: Notice[]
  alerts: Alert[]
  carts: Cart[]
  ledger: Ledger
}

const everywhere = [
  segments.nse,
  segments.bse,
  segments.nseFo,
  segments.bseFo,
  segments.mcx,
  segments.ncdex,
  segments.nseCurrency,
  segments.bseCurrency,
  segments.nseCommodity,
  segments.bseCommodity,
  segments.offers,
].reduce((sum, { mask }) => sum + mask, 0)

export const newClient = (
  details: Pick<Client, 'userId' | 'name' | 'mobile'> & Partial<Client>,
  cash = 0,
): Client => ({
  aliasId: '',
  email: `${details.userId.toLowerCase()}@practice.example`,
  pan: '',
  address: '',
  born: '',
  code: '0',
  banks: [],
  depository: accountAt('CDSL', ''),
  otherDepositories: [],
  powerOfAttorney: true,
  edisForMtf: false,
  depositoryRules: usualDepositoryRules(),
  guest: false,
  password: '',
  mpin: '',
  formerPasswords: [],
  formerMpins: [],
  biometrics: false,
  devices: new Set(),
  secondFactor: 'OTP',
  totp: false,
  totpOffered: false,
  wrongPasswords: 0,
  wrongMpins: 0,
  passwordExpired: false,
  mpinExpired: false,
  suspended: false,
  oneSessionOnly: false,
  segments: everywhere,
  products: usualProducts(),
  dynamicProducts: [],
  facilities: usualFacilities(),
  gtdDays: GTD_DAYS,
  maxOrderSlices: 20,
  fundMode: 2,
  sipSides: ['BUY'],
  holdsPurchases: false,
  userStatus: 'ACTIVE',
  notices: [],
  alerts: [],
  carts: [],
  ledger: emptyLedger(cash),
  ...details,
})

export const accountsOf = ({ depository, otherDepositories }: Client): DepositoryAccount[] =>
  [depository, ...otherDepositories].filter(({ account }) => account)

const known = new Map<string, Client>()

export const clients = {
  add(client: Client): Client {
    known.set(client.userId.toUpperCase(), client)
    return client
  },
  /** By user id or alias, in any letter case. */
  find(id: string): Client | undefined {
    const wanted = id.trim().toUpperCase()
    return (
      known.get(wanted) ??
      [...known.values()].find(({ aliasId }) => wanted && aliasId.toUpperCase() === wanted)
    )
  },
  get all(): Client[] {
    return [...known.values()]
  },
  clear: (): void => known.clear(),
}
