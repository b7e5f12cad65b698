/*
 * Drives the index list page with hand-made feed messages to pin down when a sort by price may
 * run. Rows come from the global index list, and prices reach them through `g.pubsub`. The page
 * waits for quotes before it sorts, so the test must publish while a load is still pending.
 */
import { expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsParser } from '@/feed/parser'
import { IndexViewPage } from './indexview.page'

const index = (segment: number, nToken: number, sIndexDesc: string) => ({
  nMarketSegmentId: segment,
  nToken,
  sIndexDesc,
})
const quote = (segment: number, token: number, price: number) =>
  g.pubsub.publish(
    'MTLRES',
    clsParser.processMultiTouchLineResponse(
      `66=x|64=202|1=${segment}|2=${token}|12=${price * 100}|28=10000`,
    )!,
  )

test('indices that come back into the list are sorted by their new prices, not by those of the last visit', async () => {
  g.User = Object.assign(new clsUser(), { userId: 'A', viewAllowed: -1 })
  g.lstAllIndicesList = [index(1, 1, 'AUTO'), index(1, 2, 'BANK'), index(8, 3, 'SENSEX')] as never
  const page = make(IndexViewPage)
  page.lifespan.enter()
  const names = () => page.indices.data?.map(({ sIndexDesc }) => sIndexDesc)
  const isSorted = (...order: string[]) =>
    vi.waitFor(() => expect([page.indices.state, names()]).toEqual(['ready', order]))

  await page.tabSelection('LOCAL')
  page.sort.setIndexFilter('pricesort', 'asc')
  page.sort.applySortFilter()
  quote(1, 1, 100)
  quote(1, 2, 200)
  await isSorted('AUTO', 'BANK')

  // Not awaited yet: this load waits for SENSEX's quote, which is published only below.
  const other = page.exchangeSelect('BSE')
  await vi.waitFor(() => expect(names()).toEqual(['SENSEX']))
  // The feed calls this segment 3, the index list 8.
  quote(3, 3, 50)
  await other
  void page.exchangeSelect('NSE')
  await vi.waitFor(() => expect(names()).toHaveLength(2))
  // Both rows still hold old prices, but following SENSEX alone made them no longer live.
  expect(page.indices.state).toBe('loading')
  quote(1, 1, 300)
  quote(1, 2, 200)
  // By the old prices, 100 and 200, AUTO would still come first; 300 puts it last.
  await isSorted('BANK', 'AUTO')
  page.lifespan.finish()
})
