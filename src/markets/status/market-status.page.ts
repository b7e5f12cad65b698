/*
 * Lists the exchange segments that concern the user, each with its status and a tone for it. Every
 * entry to the screen goes through `refresh`, which `keepFresh` builds around `getMarketStatus`.
 * The rows read there are filtered by `isOwn`, turned into entries by `shown` and kept in
 * `marketStatus`, which also tells loading from failure.
 */
import { readMarketStatus } from '@/account/after-market'
import { keepFresh } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { MarketStatusRow } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'

type Tone = 'good' | 'bad' | 'waiting'

/** A segment of an exchange, and whether it is open. */
export interface SegmentStatus {
  name: string
  status: string
  /**
   * Undefined for a status that says nothing, such as "-".
   */
  tone?: Tone
}

const tones = new Map<string, Tone | undefined>([
  ...['OPEN', 'PRE OPEN', 'SPOS OPEN', 'MATCHING OPEN'].map((status) => [status, 'good'] as const),
  ...['CLOSE', 'SPOS CLOSE', 'MATCHING CLOSE', 'PRE OPEN ENDED'].map((status) => [status, 'bad'] as const),
  ...['UNAVAILABLE', '', '-'].map((status) => [status, undefined] as const),
])

/** "AMO" and whatever else an exchange may say stands out. */
function getMktStatusColor(status: string) {
  const known = status.trim().toUpperCase()
  // `has` is asked first because a known status may have no tone; testing the result of `get`
  // alone would turn "-" into "waiting".
  return tones.has(known) ? tones.get(known) : 'waiting'
}

/**
 * Left out for guests and clients alike, even if the client's own list names it.
 */
const closedExchange = 'ICEX_FO'

function isOwn({ exchangeSegment }: MarketStatusRow) {
  if (exchangeSegment === closedExchange) return false
  const { isGuestUser, exchangesList } = g.User
  // Guests are matched by segment number written as text, clients by the exchange's name.
  return isGuestUser
    ? settings.guestSegments.includes(String(clsTradingMethod.getMktSegFromApiExchangeName(exchangeSegment)))
    : exchangesList.includes(exchangeSegment)
}

function shown({ exchangeSegment, marketStatus }: MarketStatusRow): SegmentStatus {
  const segment = Number(clsTradingMethod.getMktSegFromApiExchangeName(exchangeSegment))
  const status = marketStatus ?? ''
  return {
    name: clsTradingMethod.getExchangeNameDesc(segment) || exchangeSegment,
    status,
    tone: getMktStatusColor(status),
  }
}

/** Which markets are open. */
export class MarketStatusPage extends Screen {
  marketStatus: Loaded<SegmentStatus[]> = loading()
  showSearch = false
  private readonly refresh = keepFresh(this, () => ['markets'], this.getMarketStatus)

  onCreate() {
    void AnalyticsService.setVisitedScreen('MARKET STATUS', 'MARKET_STATUS')
  }

  onWillEnter() {
    return this.refresh()
  }

  async getMarketStatus() {
    if (!settings.marksAfterMarketOrders) return void (this.marketStatus = ready([]))
    this.marketStatus = loading(this.marketStatus)
    const rows = await readMarketStatus()
    // The wording depends on whether an earlier list is still there.
    const failure = this.marketStatus.data ? 'The latest status could not be loaded.' : 'No data Found'
    // `failed` returns a handler made for rejected promises, hence the call at the end.
    this.marketStatus = rows ? ready(rows.filter(isOwn).map(shown)) : failed(failure, this.marketStatus)()
  }
}
