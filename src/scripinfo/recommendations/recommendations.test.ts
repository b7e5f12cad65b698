// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { crude, future, onBse, onNse } from '../testing/sample-scrips'
import { RecommendationsTab } from './recommendations-tab'

/**
 * `vi.mock` is moved above the imports, so the functions its factories use must be created in
 * `vi.hoisted`.
 */
const { getRecommendations, isOver, listingsOf } = vi.hoisted(() => ({
  getRecommendations: vi.fn(),
  isOver: vi.fn(() => false),
  listingsOf: vi.fn(),
}))
vi.mock('@/services/events/recommendations', () => ({ getRecommendations, isOver }))
vi.mock('@/core/dialogs')
vi.mock('@/scrips/public/share-listings', () => ({ listingsOf }))
const ticket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})

/**
 * Builds a row whose XML holds a single step; the given attributes replace the defaults, as
 * `SLPrice` does below.
 */
const record = (attributes: Record<string, string>) => {
  const text = Object.entries({ sSubTypes: 'Long Call', SLPrice: '', SQPrice: '', ...attributes })
    .map(([name, value]) => `${name}="${value}"`)
    .join(' ')
  return { sRecoId: 'R1', sRecoDetails: `<Reco><RecoChild ${text}/></Reco>` } as never
}

// Clearing forgets the calls but keeps `isOver` answering false. A new user drops the product
// types that a test has set.
beforeEach(() => {
  vi.clearAllMocks()
  g.User = new clsUser()
  vi.spyOn(CommonMethods, 'isLoginAllowed').mockReturnValue(true)
  listingsOf.mockResolvedValue([onNse(), onBse()])
  getRecommendations.mockResolvedValue([])
})

/**
 * The tab is shown from the start, so `onCreate` loads at once. A failed load never becomes ready
 * and fails the test here.
 */
async function open(scrip = onNse()) {
  const props = reactive({ scrip, shown: true })
  const tab = make(RecommendationsTab, { props })
  tab.lifespan.enter()
  tab.onCreate()
  await vi.waitFor(() => expect(tab.recoData.state).toBe('ready'))
  return { tab, props }
}

// Covers which listings are asked for calls and which scrip an order is then made for. A share is
// looked up under both its listings, 2885 and 500325, while other scrips are asked for by their
// own token alone.
test('every listing is asked for, once; the call trades the exchange that is chosen later', async () => {
  getRecommendations.mockResolvedValueOnce([record({ nBuySell: '2', EnteredPrice: '2500', SLPrice: '2550' })])
  const { tab, props } = await open()
  props.scrip = onBse()
  // Gives the observer its turn, so a second load caused by the changed scrip would show in the
  // calls below.
  await Promise.resolve()
  expect(getRecommendations.mock.calls.map(([, { nToken }]) => nToken as number)).toEqual([2885, 500325])
  g.User.productTypesList = ['DELIVERY', 'COVER']
  const [call] = tab.recoData.data!
  tab.showRecoOrderEntry(call!, call!.steps[0]!)
  const [order] = ticket.mock.calls[0]!
  // The order is priced 0 although the call was entered at 2500, because a cover order goes out at
  // the market. The stop loss of 2550 is kept.
  expect(order).toMatchObject({ buySell: c.C_V_ORDER_SELL, recoSLprice: 2550, orderPrice: 0 })
  expect(order.scripDetl?.scripDet.token).toBe(500325)

  // The quote has stood on the phone until the call's last day was past.
  isOver.mockReturnValueOnce(true)
  // `isOver` is read again at each tap, so a call that was valid when loaded is refused now and
  // the ticket count stays at one.
  tab.showRecoOrderEntry(call!, call!.steps[0]!)
  expect(ticket).toHaveBeenCalledOnce()
})

test('a commodity has no ISIN, but may have calls', async () => {
  await open(crude())
  expect(getRecommendations.mock.calls.map(([, { nToken }]) => nToken as number)).toEqual([44])
})

// `listingsOf` would still answer with the two shares, so the lone 35001 shows that it is passed
// over for a contract.
test('a contract does not show the calls on its share, whose prices are not its own', async () => {
  await open(future())
  expect(getRecommendations.mock.calls.map(([, { nToken }]) => nToken as number)).toEqual([35001])
})
