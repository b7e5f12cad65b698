import { beforeEach, expect, test } from 'vitest'
import { d, g } from '@/core/state'
import { simulated } from '@/platform/simulated/simulated-device'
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

test('a crash report names the user and a hash of the device id, never the id itself', async () => {
  d.DeviceUDID = 'abc'
  await CrashReportService.registerCrash()
  expect(simulated.crashUser).toBe('ZOLT01-ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad')
})

test('a session that ends while the reports are being switched on leaves no user behind', async () => {
  g.dConfigMaster.Add('APP_ANALYTICS', '{"status":"on"}')
  g.User.sessionId = 'token'
  simulated.crashUser = ''
  const starting = Promise.all([AnalyticsService.init('MPIN'), CrashReportService.registerCrash()])
  g.User.sessionId = ''
  await starting
  expect(JSON.stringify([simulated.analytics, simulated.crashUser])).not.toMatch(/ZOLT01|Asha/)
})
