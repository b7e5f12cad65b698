// Settings that are JSON records. The broker may leave out any field, and sends numbers as numbers or texts.

type Numeric = number | string

/** How an outside page opens: 0 in a frame of the app, 1 in the phone's browser, 2 in the in-app browser. */
interface Opening {
  openmode?: Numeric
  openmodeios?: Numeric
}

export interface TitledLink extends Opening {
  url?: string
  title?: string
}

export interface SingleSignOn extends TitledLink {
  /** 1: single sign-on is in use. */
  mode?: Numeric
  /** 1: the password is not checked before it is sent. */
  ignorevalidations?: Numeric
}

export interface LoginNotes {
  forgotpassword?: string
  forgotmpin?: string
}

export interface QrLogin {
  url?: string
  errorText?: string
}

/** An outside service that a client opens from the app. `opentype` is as `openmode`. */
export interface ServiceLink {
  menuname: string
  action?: { url?: string }
  opentype?: Numeric
}

export interface AccountOpening extends Opening {
  ekyctext?: string
  ekycurl?: string
  ekyctitle?: string
  reekyctext?: string
  reekycurl?: string
  reekyctitle?: string
  closuretitle?: string
}

export interface LoginDisclaimer extends TitledLink {
  Disclaimerlinktext?: string
}

export interface Guides extends Opening {
  howtologin?: string
  usageguide?: string
}

export interface Contact {
  name: string
  value: string
  type: string
}

export interface Banner {
  type?: string
  mode?: 'guest' | 'register'
  img?: string
  link?: unknown
}

export interface MessageTabs {
  recommendations?: string
  alerts?: string
  orders?: string
  broker?: string
  exchangemessages?: string
}

export interface ProfileUpdate {
  updateProfile?: string
  contentList?: string[]
}

export interface VoluntaryBlocking extends Opening {
  voluntaryblockingonoff?: string
  voluntaryblockingurl?: string
  isthirdpartyurl?: Numeric | boolean
}

export interface WatchlistSharing {
  display?: string
  shareText?: string
  storeUrl?: string
}

export interface ChartSource {
  id: Numeric
  name: string
  endpoint: string
}

export interface Brokerage {
  url?: string
  brokeragelinktext?: string
}

export interface Display {
  /** Bits: 1 margin on the order ticket, 2 margin on the multileg confirmation. */
  showmargin?: number
  GSMCatMsg?: string
  GSMCatFooter?: string
}

export interface PaymentDowntime {
  PG_DOWNTIME_WHEN?: string
  PG_DOWNTIME_1?: string
  PG_DOWNTIME_2?: string
  PG_DOWNTIME_MESSAGE?: string
  PGW_DOWNTIME_WHEN?: string
  PGW_DOWNTIME_1?: string
  PGW_DOWNTIME_2?: string
  PGW_DOWNTIME_MESSAGE?: string
  PGW_DOWNTIME_HOLIDAY_MESSAGE?: string
}

export interface Funds {
  showAdd?: unknown
  showWithdrawal?: unknown
  showRecent?: unknown
  newsummary?: string
  FAdisclaimer?: string
  FWdisclaimer?: string
  FTdisclaimer?: string
}

export interface Neft extends TitledLink {
  active?: unknown
}

export interface PublicIssues {
  /** The broker's own page for applications; without it the app takes them. */
  ipo_link_url?: string
  /** 1 the phone's browser, 2 the in-app browser, otherwise a frame. */
  openmode?: number | string
  consent_enable?: string
  consent_validation_msg?: string
}

export interface MandateType {
  mandateType: string
  mandateValue: string
  tooltip?: string
}
