// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { clsScripDetail, clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { ForgotPassowrd } from '@/credentials/recovery/forgotpassword.page'
import { OrderMargin } from '@/orderentry/public/margin/order-margin'
import { browser } from '@/platform/browser'
import { http } from '@/platform/http'
import { TransactionService } from '@/services'
import { RestApiService } from '@/services/authentication'
import { SideMenu } from '@/shell/menu/side-menu'
import { WatchlistFunds } from '@/watchlist/funds/funds'
import type { WatchlistPage } from '@/watchlist/screen/watchlist.page'

// On a bad line the client does something else while a request waits. Its reply must then leave them alone.

const { go, front } = vi.hoisted(() => ({ go: vi.fn(), front: { sheet: '' } }))
vi.mock('@/ui/overlays/presented', async (original) => ({
  ...(await original<object>()),
  topOverlay: () => front.sheet,
}))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go }))
vi.mock('@/shell/public/login/login', async (original) => ({
  ...(await original<object>()),
  readyToLogIn: async () => {},
}))

interface Wait {
  /** The tap whose request waits. */
  tap(): Promise<unknown>
  /** Whether the reply has opened or changed something. */
  hasActed(): boolean
  leave?(): void
}

/** By what comes late: the call that waits, and who asks for it. */
const waits: Record<string, [call: () => { mockReturnValue(reply: never): unknown }, () => Wait]> = {
  'the details of a forgotten password': [
    () => vi.spyOn(RestApiService, 'verifyDetailsforOTPResponse'),
    () => {
      const page = make(ForgotPassowrd)
      Object.assign(page.details, { userID: 'OTHER', mobile: '9820012310' })
      const hasActed = () => g.User.userId === 'OTHER' || page.step.ShowOTPConfirm
      return { tap: page.verifyDetails, hasActed, leave: () => page.lifespan.finish() }
    },
  ],
  'the holdings to pledge': [
    () => vi.spyOn(TransactionService, 'getHoldingsDataForWatchList'),
    () => {
      g.dConfigMaster.Add('APP_PELLOW_URL', 'https://broker.example/')
      const open = vi.spyOn(browser, 'openOutside').mockResolvedValue()
      return { tap: make(SideMenu).pledgeRequest, hasActed: () => open.mock.calls.length > 0 }
    },
  ],
  'the schemes to reorder': [
    () => vi.spyOn(TransactionService, 'getUserProfileDetails'),
    () => {
      const page = { sheets: {}, mfSegmentSelected: true, lifespan: { phase: 'shown' } } as WatchlistPage
      const funds = new WatchlistFunds(page)
      funds.selMFProfile = { profile_id: 7, profile_name: 'MINE', is_system_profile: 'N' } as never
      return { tap: funds.reOrderMFScrip, hasActed: () => go.mock.calls.length > 0 }
    },
  ],
  'the charges of an order': [
    () => vi.spyOn(TransactionService, 'getBrokerageAndChargesDetails'),
    () => {
      const margin = new OrderMargin({
        scrip: () => new clsScripDetail(),
        basis: () => 'order',
        request: () => ({}) as never,
        brokerageLegs: () => [],
      })
      Object.assign(margin, { state: 'ready', fetchedFor: 'order', figures: { required: 1, brokerage: 1 } })
      return { tap: margin.showBrokerage, hasActed: () => margin.showBrokerageAndChargesDetails }
    },
  ],
}

afterEach(() => {
  vi.restoreAllMocks()
  go.mockReset()
  front.sheet = ''
})

test.each(
  Object.entries(waits).flatMap(([name, wait]) => [
    [name, 'stays', wait] as const,
    [name, 'has gone on', wait] as const,
  ]),
)('%s come late, and the client %s', async (_, way, [call, start]) => {
  g.User = Object.assign(new clsUser(), { userId: 'MINE' })
  let answer = (_: object) => {}
  vi.spyOn(http, 'request').mockResolvedValue({ ok: true, body: {} } as never)
  call().mockReturnValue(new Promise((resolve) => (answer = resolve)) as never)
  const { tap, hasActed, leave } = start()
  const done = tap()
  await new Promise((resolve) => setTimeout(resolve))
  if (way === 'has gone on') {
    leave?.()
    front.sheet = 'another'
  }
  answer({ status: 'success', data: [{}] })
  await done
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(hasActed()).toBe(way === 'stays')
})
