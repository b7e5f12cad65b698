// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { InAppNotificationPage } from './in-app-notifications.page'

const save = vi.spyOn(AppsyncDbService, 'changePreferences').mockResolvedValue(true)
const load = vi.spyOn(AppsyncDbService, 'loadPreferences').mockResolvedValue(true)

type Change = (current: { sInAppNotification: string }) => { sInAppNotification: string }

test('stored choices lie over the defaults, and only what was changed here is changed', async () => {
  g.User.userPreference = { sInAppNotification: '{"alerts":true}' } as typeof g.User.userPreference
  const page = make(InAppNotificationPage)
  await page.load()
  expect(page.param.data).toMatchObject({ alerts: true, market_news: false })
  page.toggleMessages('market_news', true)
  await page.onWillLeave()
  // Another device has switched the alerts off meanwhile.
  const change = save.mock.lastCall![0] as unknown as Change
  expect(JSON.parse(change({ sInAppNotification: '{"alerts":false}' }).sInAppNotification)).toEqual({
    recommendations: false,
    alerts: false,
    order_message: false,
    broker_message: false,
    exchange_message: false,
    market_news: true,
  })
})

test('settings that could not be loaded are not overwritten', async () => {
  save.mockClear()
  load.mockResolvedValue(false)
  const page = make(InAppNotificationPage)
  await page.load()
  await page.onWillLeave()
  expect([page.param.state, save.mock.calls.length]).toEqual(['failed', 0])
})
