import { clsConstants as c } from '@/core/constants'
import type { RuleSet } from './exchanges'
import { tradedSegments } from './instruments'
import { getMktStatusDesc } from './market-status'

/** One row of the list of auctions. */
export class clsAuctionSessionStatus {
  constructor(
    readonly SessionType: string,
    readonly SessionNumber: string,
    readonly SessionStatus: string,
  ) {}
}

// Session types of the feed. The others depend on the segment.
const NORMAL = '1'
const EXTENDED = '2'
const AFTER_MARKET = '7'

/** The auctions of an exchange. A number stands where the feed names none. */
interface Auction {
  segment: number
  type: string
  name: string
  number?: string
}

const commodityAuctions = (segment: number): Auction[] => [
  { segment, type: '8', name: 'Auction Buy In' },
  { segment, type: '9', name: 'Auction Sell Out' },
  { segment, type: '10', name: 'Auction Trading Buy In' },
  { segment, type: '11', name: 'Auction Trading Sell out' },
]

const auctions: { [Rules in RuleSet]?: Auction[] } = {
  clsNSE: [
    { segment: c.C_V_NSE_CASH, type: '12', name: 'Call Auction' },
    { segment: c.C_V_NSE_CASH, type: '6', name: 'Call Auction 2', number: '6' },
  ],
  clsMCX: commodityAuctions(c.C_V_MCX_DERIVATIVES),
  clsNSEL: commodityAuctions(c.C_V_NSEL_DERIVATIVES),
  clsICEX: commodityAuctions(c.C_V_ICEX_DERIVATIVES),
}

/** What the messages about a special pre-open session say when they report it open, and else. */
const specialPreOpen = new Map<string, [open: string, otherwise: string]>([
  [`${c.C_V_BSE_CASH} 10`, ['SPOS Open', 'SPOS Close']],
  [`${c.C_V_BSE_CASH} 12`, ['Matching Open', 'Matching Close']],
  [`${c.C_V_BSE_CASH} 13`, ['SPOS Close', 'SPOS Close']],
  [`${c.C_V_MSX_CASH} 10`, ['SPOS Open', 'SPOS Open']],
  [`${c.C_V_MSX_CASH} 13`, ['SPOS Close', 'SPOS Close']],
])

/**
 * The sessions that a market status message tells of, "1=1:1,7:0|2=…": their segment, type and state, and of an auction
 * the number. A bare state is that of the normal market. The message's own fields look the same, but name no segment.
 */
export const sessionsIn = (message: string) =>
  message.split(c.C_S_FIELD_DELIMITER).flatMap((field) => {
    const [segment = '', sessions = ''] = field.split(c.C_S_NAMEVALUE_DELIMITER)
    return sessions
      .split(',')
      .filter(Boolean)
      .map((session) => {
        const [type = '', state, number = ''] = session.split(':')
        return state === undefined
          ? ([segment, NORMAL, type, ''] as const)
          : ([segment, type, state, number] as const)
      })
  })

/** The sessions of one exchange as the feed last told them; "-" until then. */
export class MarketSessions {
  private states = new Map<string, string>()
  specialPreOpen = '-'
  auctions: clsAuctionSessionStatus[]

  constructor(private rules: RuleSet) {
    const own = auctions[rules] ?? []
    this.auctions = own.map(({ name, number = '-' }) => new clsAuctionSessionStatus(name, number, '-'))
  }

  tell(segment: string, type: string, state: string, number: string) {
    const id = Number(segment)
    if (!tradedSegments(this.rules).includes(id)) return
    this.states.set(`${id} ${type}`, state)

    const isOpen = state === '1'
    const texts = specialPreOpen.get(`${id} ${type}`)
    if (texts) this.specialPreOpen = texts[isOpen ? 0 : 1]

    this.auctions = this.auctions.map((row, index) => {
      const auction = auctions[this.rules]?.[index]
      if (auction?.segment !== id || auction.type !== type) return row
      const shown = auction.number ? row.SessionNumber : number
      return new clsAuctionSessionStatus(row.SessionType, shown, isOpen ? 'Open' : 'Close')
    })
  }

  /** Takes over the numbers and states of rows that somebody else has asked for. */
  replaceAuctions(rows: clsAuctionSessionStatus[]) {
    this.auctions = this.auctions.map((own, index) => {
      const { SessionNumber, SessionStatus } = rows[index] ?? own
      return new clsAuctionSessionStatus(own.SessionType, SessionNumber, SessionStatus)
    })
  }

  statusOf(segment: number) {
    const state = (type: string) => this.states.get(`${segment} ${type}`) ?? '-'
    const extended = segment === c.C_V_NSE_DERIVATIVES ? state(EXTENDED) : ''
    return getMktStatusDesc(state(NORMAL), state(AFTER_MARKET), extended, segment)
  }
}
