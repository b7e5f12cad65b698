import { beforeEach, expect, test } from 'vitest'
import { d, g } from '@/core/state'
import { simulated } from '@/platform/simulated-device'
import { AnalyticsService, CrashReportService } from '.'

beforeEach(() => {
  simulated.analytics.splice(0)
  g.isAnalyticsEnabled = false
  Object.assign(g.User, { userId: 'ZOLT01', userName: 'Asha' })
})

test('analytics begin with the login, when the broker wants them', async () => {
  g.dConfigMaster.Add('APP_ANALYTICS', '{"status":"on"}')
  await AnalyticsService.init('MPIN')
  AnalyticsService.setVisitedScreen('INDICE TICKER', 'INDICE_TICKER')
  expect(simulated.analytics.map(({ event }) => event)).toEqual([
    'enable',
    'user',
    'property',
    'LOGIN_MPIN',
    'screen',
  ])
  expect(simulated.analytics[3]?.params).toEqual({ type: 'MPIN', userID: 'ZOLT01' })
})

test.each(['{"status":"OFF"}', 'no JSON', ''])('with the setting %o nothing is reported', async (setting) => {
  g.dConfigMaster.Add('APP_ANALYTICS', setting)
  await AnalyticsService.init('MPIN')
  AnalyticsService.logActivities('BUY')
  AnalyticsService.setVisitedScreen('ORDERS')
  expect(simulated.analytics).toEqual([])
})

test('a crash names the user and the phone', async () => {
  d.DeviceUDID = 'phone-1'
  await CrashReportService.registerCrash()
  expect(simulated.crashUser).toBe('ZOLT01-phone-1')
})
