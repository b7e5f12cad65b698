// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { TestingApiPage, type ApiCall } from './testing-api.page'

/**
 * vi.mock is moved above the imports, so the mock object has to be created by vi.hoisted to exist
 * by then.
 */
const http = vi.hoisted(() => ({ getStaticFile: vi.fn(), postJson: vi.fn(), putJson: vi.fn() }))
vi.mock('@/core/http', () => ({ HttpService: http, isHttpFailure: () => false }))

/**
 * The groups differ in case alone; callsOf ignores case, so the first group yields both calls.
 */
const calls: ApiCall[] = [
  { group: 'Orders', name: 'Place Regular Order', method: 'post', url: 'orders', body: { a: 1 } },
  { group: 'orders', name: 'Modify Regular Order', method: 'PUT', url: 'orders/NSE_EQ/0', body: {} },
]

test('the placed order is the one to be modified, and a double tap places one', async () => {
  g.IsUAT = true
  http.getStaticFile.mockResolvedValue(JSON.stringify(calls))
  http.postJson.mockResolvedValue({ status: 'Success', data: { orderId: '77' } })
  http.putJson.mockRejectedValue('refused')
  const page = make(TestingApiPage)
  await page.load()
  const [place, modify] = page.callsOf(page.apiGroupList[0]!) as [ApiCall, ApiCall]
  // Both taps start before the first reply arrives; the second finds the name among the running
  // calls and returns.
  await Promise.all([page.specificApiCalls(place, 0), page.specificApiCalls(place, 0)])
  expect(http.postJson).toHaveBeenCalledOnce()

  await page.specificApiCalls(modify, 1)
  expect(http.putJson).toHaveBeenCalledWith(page.serverUrl, 'orders/NSE_EQ/77', {})
  // The quotes are part of the text, since the reason is stored as JSON.
  expect(page.apiResponse).toMatchObject([{ status: false, data: '"refused"' }])
})
