/*
 * Checks the market status page through `onWillEnter`, with the service call replaced by a spy.
 * `load` sets a successful reply, enters a new page and returns its state, so the user and the
 * settings must be in place before it is called.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services'
import { MarketStatusPage } from './market-status.page'

const marketStatus = vi.spyOn(nonTransactionService, 'marketStatus')
const row = (exchangeSegment: string, status: string | null) => ({ exchangeSegment, marketStatus: status })

async function load(...data: object[]) {
  marketStatus.mockResolvedValue({ status: 'SUCCESS', data } as never)
  const page = make(MarketStatusPage)
  await page.onWillEnter()
  return page.marketStatus
}

beforeEach(() => {
  // Takes away the replies as well as the calls, so each test sets its own.
  marketStatus.mockReset()
  g.dConfigMaster.Add('APP_AMO_MODE', 'true')
  // ICEX_FO is among the client's exchanges, so its absence from the result shows that the page
  // itself leaves it out.
  g.User = Object.assign(new clsUser(), { exchangesList: ['NSE_EQ', 'NSE_FO', 'BSE_EQ', 'ICEX_FO'] })
})

test("the client's own segments are listed with the kind of their status", async () => {
  const { data } = await load(
    row('NSE_EQ', 'Pre Open'),
    row('NSE_FO', 'AMO'),
    row('MCX_FO', 'OPEN'),
    row('BSE_EQ', null),
    row('ICEX_FO', 'OPEN'),
  )
  // "Pre Open" is recognised whatever its case but shown as it came, the unknown "AMO" is waiting,
  // and null becomes an empty text. MCX_FO is not the client's.
  expect(data).toEqual([
    { name: 'NSE EQ', status: 'Pre Open', tone: 'good' },
    { name: 'NSE F&O', status: 'AMO', tone: 'waiting' },
    { name: 'BSE EQ', status: '', tone: undefined },
  ])
})

test('a guest sees the segments of guests', async () => {
  g.User = Object.assign(new clsUser(), { isGuestUser: true })
  g.dConfigMaster.Add('APP_GUEST_EXCHANGE_ALLOWED', '["1"]')
  expect((await load(row('NSE_EQ', 'CLOSE'), row('BSE_EQ', 'CLOSE'))).data).toMatchObject([{ tone: 'bad' }])
})

test('without after-market orders nothing is asked for; a failure says so', async () => {
  g.dConfigMaster.Add('APP_AMO_MODE', 'false')
  expect(await load()).toEqual({ state: 'ready', data: [] })
  expect(marketStatus).not.toHaveBeenCalled()
  g.dConfigMaster.Add('APP_AMO_MODE', 'true')
  marketStatus.mockRejectedValue(new Error('offline'))
  // `load` would set a successful reply again, so the page is made by hand.
  const page = make(MarketStatusPage)
  await page.onWillEnter()
  expect(page.marketStatus.state).toBe('failed')
})
