import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, watchEffect } from 'vue'
import { faults } from '@/core/screen/guard'
import { g } from '@/core/state'
import { logError, LogServicesProvider, reportFaultsToLog } from '.'
import type { LogRecord } from '.'

const http = vi.hoisted(() => ({
  postJson: vi.fn<(base: string, path: string, body: unknown) => Promise<unknown>>(async () => ({})),
  postWithHeaders: vi.fn<(base: string, path: string, body: unknown) => Promise<unknown>>(async () => ({})),
}))
vi.mock('@/core/http', () => ({ HttpService: http }))

beforeEach(() => {
  vi.clearAllMocks()
  vi.useRealTimers()
  g.writeLogs = 1
  g.writeAnalytics = 1
  g.logSequenceNo = 7
})

const posted = async (count: number) => {
  await vi.waitFor(() => expect(http.postJson).toHaveBeenCalledTimes(count))
  return http.postJson.mock.calls.map(([, , record]) => record as LogRecord)
}

test('errors go out one by one, numbered, to the gateway', async () => {
  logError('WatchlistPage', 'onCreate', new Error('first'))
  logError('WatchlistPage', 'onCreate', { status: 502, msg: '502 - Bad Gateway', error: null })
  const [first, second] = await posted(2)
  expect(first).toMatchObject({
    service: { seqNo: 7, ip: g.URL, port: g.PORT },
    tenantId: g.ComId,
    type: 'APPERROR',
    payload: { file: 'WatchlistPage', function: 'onCreate', message: 'first' },
  })
  expect(second).toMatchObject({ service: { seqNo: 8 }, payload: { message: '502 - Bad Gateway' } })
  expect(http.postJson.mock.calls[0]?.slice(0, 2)).toEqual([g.VirtualDirectory, 'loggerservice/log'])
})

test('a log that is switched off sends nothing and takes no number', async () => {
  g.writeLogs = 0
  logError('A', 'b', new Error('unseen'))
  await Promise.resolve()
  expect(http.postJson).not.toHaveBeenCalled()
  expect(g.logSequenceNo).toBe(7)
})

test("the session's tokens never reach the log", async () => {
  g.User.sessionId = 'bearer-123'
  g.User.OCToken = 'socket-456'
  const headers = { authorization: 'Bearer of yesterday', accept: 'json', cookie: 'sid=bearer-123' }
  const payload = g.logManager.createLogPayload('A', 'b', 'GET /x?SessionId=socket-456 failed')
  g.logManager.writeLog(g.ComId, 'INFO', headers, payload)
  const [record] = await posted(1)
  expect(record?.reqHeader).toEqual({ accept: 'json', cookie: 'sid=(token)' })
  expect(JSON.stringify(record)).not.toMatch(/bearer-123|socket-456|yesterday/)
  g.User.sessionId = g.User.OCToken = ''
})

test('usage records go out every 15 seconds as one list; what comes while a post is under way waits', async () => {
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 14, 7, 9) })
  const log = new LogServicesProvider()
  for (let i = 0; i < 10; i++) log.writeUserAnalytics('WATCHLIST', '', 'VISIT')
  http.postWithHeaders.mockImplementationOnce(async () => log.writeUserAnalytics('ORDERS'))
  await vi.advanceTimersByTimeAsync(15_000)
  expect(http.postWithHeaders).toHaveBeenCalledOnce()
  const [base, path, records] = http.postWithHeaders.mock.calls[0] ?? []
  expect([base, path]).toEqual([
    g.VirtualDirectory,
    `${g.AnalyticsService}${g.LocalComId}v1/writetoAnalytics`,
  ])
  expect(records).toHaveLength(10)
  expect(records).toContainEqual(
    expect.objectContaining({ PName: 'WATCHLIST', EName: 'VISIT', Dt: '05/Mar/2024 14:07:09' }),
  )
  await vi.advanceTimersByTimeAsync(30_000)
  expect(http.postWithHeaders.mock.calls.map(([, , list]) => (list as unknown[]).length)).toEqual([10, 1])
})

test('what the guard catches goes to the log, even something that cannot be described', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  reportFaultsToLog()
  faults.report({ cls: 'PortfolioPage', method: 'onQuote', error: new TypeError('no price') })
  faults.report({ cls: 'PortfolioPage', method: 'onQuote', error: undefined })
  const records = await posted(2)
  expect(records.map(({ payload }) => payload.message)).toEqual(['no price', 'undefined'])
})

test('drawing effects that fail and log run once each, and do not wake each other', () => {
  const runs = [0, 0]
  const scope = effectScope()
  scope.run(() =>
    runs.forEach((_, i) =>
      watchEffect(
        () => {
          runs[i]!++
          if (runs[i]! < 20) logError('Page', 'draw', new Error('damaged record'))
        },
        { flush: 'sync' },
      ),
    ),
  )
  scope.stop()
  expect(runs).toEqual([1, 1])
})
