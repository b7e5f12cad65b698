// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { ParamService } from '@/core/browser'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import type { PushMessage } from '@/platform/push'
import { AlertEngineService } from '@/services/alerts'
import * as recommendations from '@/services/events/recommendations'
import { MessageService } from '@/services/messages'
import { recommendation } from '@/services/records/reference-data'
import { RecommendationPage } from './recommendation.page'

const read = vi.spyOn(recommendations, 'getRecommendations').mockResolvedValue([])
vi.spyOn(AlertEngineService, 'getScripAlerts').mockResolvedValue({ status: 'success', data: [] })
vi.spyOn(MessageService, 'getFCMNotification').mockResolvedValue({ status: 1 })
vi.spyOn(MessageService, 'brokerMessages').mockResolvedValue({ status: true })
vi.spyOn(MessageService, 'orderMessages').mockResolvedValue({
  status: true,
  result: ['Order 71 is filled', 'Order 72 is filled'].map((msg) => ({
    date: '27/Jun/2025',
    time: '09:00:00',
    cliOrdNo: 1,
    msg,
    mktSegId: 1,
  })),
})

let pages: RecommendationPage[] = []
function open(params = {}) {
  const page = make(RecommendationPage, { params })
  pages.push(page)
  page.onCreate()
  page.lifespan.enter()
  page.onWillEnter()
  return page
}

beforeEach(() => {
  for (const page of pages) page.lifespan.finish()
  pages = []
  vi.clearAllMocks()
  g.User = new clsUser()
  g.User.notificationFlag = { recommendations: 1, alerts: 1, ordermessages: 1 }
})

test('the hub opens once on the tab that was asked for, and then on the recommendations', () => {
  Object.assign(ParamService, { notificationtype: 'ALERTS', alertmode: 'TRIGGERED' })
  const [asked, next] = [open(), open()]
  expect([asked.notificationMode, asked.alerts.segmentvalue]).toEqual(['ALERTS', 'TRIGGERED'])
  expect([next.notificationMode, next.alerts.segmentvalue]).toEqual(['RECOMMENDATIONS', 'PENDING'])
  expect(g.User.notificationFlag).toEqual({ recommendations: 0, alerts: 0, ordermessages: 1 })
})

test.each([
  ['ten minutes', 600_000],
  ['a day', 86_400_000],
])('the recommendations are read again after %s', async (_, milliseconds) => {
  g.User.notificationFlag.recommendations = 0
  const page = open()
  page.lifespan.leave()
  page.onWillEnter()
  await vi.waitFor(() => expect(page.recommendations.pages.isLoaded).toBe(true))
  expect(read).toHaveBeenCalledTimes(1)
  vi.setSystemTime(Date.now() + milliseconds)
  page.onWillEnter()
  vi.useRealTimers()
  expect(read).toHaveBeenCalledTimes(2)
})

test('open follow-ups go on with what the broker says now, and close with their recommendation', async () => {
  const cart = (...steps: string[]) =>
    recommendation({
      sRecoId: 'R1',
      sRecoDetails: `<Reco>${steps
        .map((words) => `<RecoChild sRecoId="R1" nBuySell="3" sRecoGroup="1D1" sFormattedReco="${words}"/>`)
        .join('')}</Reco>`,
      dExpiryDate: '31-Dec-2099',
      nTotalNoRecords: 1,
    })
  read.mockResolvedValueOnce([cart('FIVE SHARES')])
  const page = open()
  const { actions } = page
  const { pages: list } = page.recommendations
  await vi.waitFor(() => expect(list.rows).toHaveLength(1))
  actions.recoFollowUpShow(list.rows[0])
  read.mockResolvedValueOnce([cart('EXIT ALL', 'FIVE SHARES')])
  await page.doRefresh()
  await vi.waitFor(() => expect(actions.tempItem?.steps[0]?.words).toBe('EXIT ALL'))
  await page.doRefresh()
  await vi.waitFor(() => expect(actions.tempItem).toBeUndefined())
})

test('the way back from the alert form leads to the alerts, whatever was on show', () => {
  const page = open()
  page.lifespan.leave()
  Object.assign(ParamService, { notificationtype: 'ALERTS', alertmode: 'PENDING' })
  page.onWillEnter()
  expect([page.notificationMode, page.alerts.segmentvalue]).toEqual(['ALERTS', 'PENDING'])
  expect(ParamService.notificationtype).toBeUndefined()
})

test("a trade's message is marked until another tab is chosen", async () => {
  const page = open({ orderNumber: '72' })
  const list = page.messages.lists.ORDERMESSAGE
  await vi.waitFor(() => expect(list.rows).toHaveLength(2))
  expect(list.rows.map(page.isTradeMessage)).toEqual([false, true])
  page.eventChanged('BROKERMESSAGE')
  page.eventChanged('ORDERMESSAGE')
  expect(list.rows.map(page.isTradeMessage)).toEqual([false, false])
})

test('order messages are loaded again when there are new ones', async () => {
  const orders = vi.mocked(MessageService.orderMessages)
  const page = open()
  page.eventChanged('ORDERMESSAGE')
  await vi.waitFor(() => expect(page.messages.lists.ORDERMESSAGE.isLoaded).toBe(true))
  for (const [hasNews, requests] of [
    [0, 1],
    [1, 2],
  ] as const) {
    page.eventChanged('ALERTS')
    g.User.notificationFlag.ordermessages = hasNews
    page.eventChanged('ORDERMESSAGE')
    expect(orders).toHaveBeenCalledTimes(requests)
  }
})

test.each([
  ['RECOMMENDATIONS', 'recommendations'],
  ['ALERTS', 'alerts'],
  ['ORDERMESSAGE', 'ordermessages'],
] as const)('pulling down takes the mark of %s away, but not one that comes meanwhile', async (tab, mark) => {
  const page = open()
  const flags = g.User.notificationFlag
  page.eventChanged(tab)
  flags[mark] = 1
  const refreshed = page.doRefresh()
  expect(flags[mark]).toBe(0)
  flags[mark] = 1
  await refreshed
  expect(flags[mark]).toBe(1)
})

test('a new recommendation loads the list again in the hub that is still open', async () => {
  const [below, closed] = [open(), open()]
  await vi.waitFor(() => expect(below.recommendations.pages.isLoaded).toBe(true))
  closed.lifespan.finish()
  read.mockClear()
  g.pubsub.publish('APP_RECO_ALERT', {} as PushMessage)
  expect(read.mock.calls).toEqual([[1]])
})

test('leaving the removal early does not lead out of the hub later', () => {
  vi.useFakeTimers()
  const page = open()
  page.alerts.deleteAllAlert()
  page.alertsRemoved()
  expect([page.onBack(), page.onBack()]).toEqual([true, false])
  page.alerts.deleteAllAlert()
  vi.advanceTimersByTime(6000)
  expect(page.alerts.deleteAll).toBe(true)
  vi.useRealTimers()
})
