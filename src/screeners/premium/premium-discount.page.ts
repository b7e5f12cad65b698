import { keepToday } from '@/account/changes'
import { CommonMethods } from '@/core/common'
import { AlertService } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { clsTradingMethod } from '@/market'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import type { RowOfScrip } from '@/services/scrips'
import { paged } from '@/ui/components'
import { replace } from '@/ui/stack'
import { loadEvents } from '@/watchlist/public/scrip-events'
import { premiumScreen } from '../screeners.routes'
import { openScrip } from '../shared/open-scrip'
import { segmentOf, toRow, type Mode, type PremiumDiscountRow } from './premium-row'

const pageSize = 10

const listOf = (mode: Mode) =>
  paged({
    id: ({ key }: PremiumDiscountRow) => key,
    async read(page) {
      const rows = rowsOf(await CDSServicesProvider.getPremiumDiscount(`${mode}/-/${page}/${pageSize}/`))
      return { rows: rows.map((row) => toRow(row, mode)), isLast: rows.length < pageSize }
    },
  })

const isAllowed = (scrip: RowOfScrip | undefined): scrip is RowOfScrip =>
  scrip !== undefined && CommonMethods.isLoginAllowed(segmentOf(scrip))

const failure = 'Unable to get scrip details'

/** The futures that cost more or less than their shares. */
export class PremiumDiscountPage extends Screen {
  private readonly param = premiumScreen.take()
  readonly tabs: { value: Mode; text: string }[] = [
    { value: 'premium', text: 'Premium' },
    { value: 'discount', text: 'Discount' },
  ]
  readonly lists = { premium: listOf('premium'), discount: listOf('discount') }
  statusMode: Mode = 'premium'
  private readonly once = oneAtATime()
  private readonly renewDay = keepToday(this, this.beginDay)

  get group() {
    return this.param?.scannerItem
  }

  /** What stands before a second "/" of the group's name. */
  get hdrName() {
    return this.group?.GroupName.split('/').slice(0, 2).join('/').trim() ?? ''
  }

  onCreate() {
    if (!this.group) return replace('screener-main')
    void AnalyticsService.setVisitedScreen('PREMIUM DISCOUNT', 'PREMIUM_DISCOUNT')
    void this.loadEvents()
    return this.lists.premium.load()
  }

  onWillEnter() {
    return this.renewDay()
  }

  /** A night has passed, and the prices are those of yesterday. */
  private async beginDay() {
    const loaded = Object.values(this.lists).filter(({ isLoaded }) => isLoaded)
    await Promise.all(loaded.map((list) => list.refresh()))
  }

  private loadEvents() {
    return loadEvents()
  }

  /** The other tab keeps its rows. An empty one asks again. */
  eventChanged(mode: Mode = 'premium') {
    this.statusMode = mode
    const list = this.lists[mode]
    return list.isEmpty ? list.refresh() : list.load()
  }

  scripInfo({ scrip }: PremiumDiscountRow) {
    if (checkGuestMode('order')) return
    if (isAllowed(scrip)) return this.once(() => openScrip(this, 'scripinfo', scrip, failure))
    return askToGoOn(
      'Order Error!',
      'You are currently not allowed to place/modify/cancel order in this segment',
      ['Ok', 'Cancel'],
    )
  }

  showPopUpOrderEntry({ scrip }: PremiumDiscountRow) {
    if (checkGuestMode('order')) return
    if (isAllowed(scrip)) return this.once(() => openScrip(this, 'orderentry', scrip, failure))
    clsTradingMethod.showTradingNotAllowedAlert(AlertService)
  }
}
