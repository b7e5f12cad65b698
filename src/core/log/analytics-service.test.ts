import { beforeEach, expect, test } from 'vitest'
import { d, g } from '@/core/state'
import { played } from '@/platform/played-phone'
import { AnalyticsService, CrashReportService } from '.'

beforeEach(() => {
  played.analytics.splice(0)
  g.isAnalyticsEnabled = false
  Object.assign(g.User, { userId: 'ZOLT01', userName: 'Asha' })
})

test('analytics begin with the login, when the broker wants them', async () => {
  g.dConfigMaster.Add('APP_ANALYTICS', '{"status":"on"}')
  await AnalyticsService.init('MPIN')
  AnalyticsService.setVisitedScreen('INDICE TICKER', 'INDICE_TICKER')
  expect(played.analytics.map(({ event }) => event)).toEqual([
    'enable',
    'user',
    'property',
    'LOGIN_MPIN',
    'screen',
  ])
  expect(played.analytics[3]?.params).toEqual({ type: 'MPIN', userID: 'ZOLT01' })
})

test.each(['{"status":"OFF"}', 'no JSON', ''])('with the setting %o nothing is reported', async (setting) => {
  g.dConfigMaster.Add('APP_ANALYTICS', setting)
  await AnalyticsService.init('MPIN')
  AnalyticsService.logActivities('BUY')
  AnalyticsService.setVisitedScreen('ORDERS')
  expect(played.analytics).toEqual([])
})

test('a crash names the user and the phone', async () => {
  d.DeviceUDID = 'phone-1'
  await CrashReportService.registerCrash()
  expect(played.crashUser).toBe('ZOLT01-phone-1')
})
