/*
 * Checks the app-wide objects `g` and `d` and the state store against their real modules. The
 * first tests share the one `g` imported at the top, so what they leave in it stays for later
 * ones. The test of build settings instead loads the module afresh for each case, since an
 * instance already built would not show the stubbed settings.
 */
import { expect, test, vi } from 'vitest'
import { isReactive, watchEffect } from 'vue'
import { clsUser } from '@/core/records/user'
import '@/core/log'
import { d, g, StateStoreService } from '.'

test('the end of a session leaves nothing of the person, and everything of the broker', () => {
  // Taken before the clearing, to be compared with what `g` holds after it.
  const { VirtualDirectory, pubsub, logManager } = g
  g.dConfigMaster.Add('APP_MPIN_LEN', '4')
  g.EventList = [{ mktid: 1, token: 1, event: 'Dividend' }]
  Object.assign(g.User, { userId: 'ZOLT01', sessionId: 'token' })
  g.profileScrip.Add('7', [])
  g.MFPortfolio = [{ units: 5 } as never]
  g.userSelectedWatchlist = { nWatchListId: '7' } as typeof g.userSelectedWatchlist
  g.mfAllowed = true
  g.watchlistFirstInit = false

  g.ClearGlobalObjects()
  expect(g.User).toEqual(new clsUser())
  expect(g.profileScrip.Count()).toBe(0)
  expect(g).toMatchObject({ MFPortfolio: [], mfAllowed: false, watchlistFirstInit: true })
  expect(g.userSelectedWatchlist).toBeUndefined()

  expect(g.dConfigMaster.getItem('APP_MPIN_LEN')).toBe('4')
  expect(g.EventList).toHaveLength(1)
  expect([g.VirtualDirectory, g.pubsub, g.logManager]).toEqual([VirtualDirectory, pubsub, logManager])
})

test('a new user record shows at once wherever the old one was on show; services stay plain', () => {
  const seen: string[] = []
  // With `sync` the effect runs inside each assignment. The default would queue it, and the
  // expectation below would still find only the first, empty name.
  watchEffect(() => seen.push(g.User.userName), { flush: 'sync' })
  g.User = Object.assign(new clsUser(), { userName: 'Asha' })
  // Changing a field of the new record must be seen too, not just the exchange of the record.
  g.User.userName = 'Asha K'
  expect(seen).toEqual(['', 'Asha', 'Asha K'])
  expect([g.pubsub, g.logManager, g.dateFormatter].some((service) => isReactive(service))).toBe(false)
})

test.each([
  [{}, 'http://localhost/gateway/', '1/', ''],
  [{ SERVER: 'https://trade.example' }, 'https://trade.example/', '1/', ''],
  [
    { SERVER: 'https://trade.example', PORT: '8443', TENANT: '52', SUB_TENANT: '3' },
    'https://trade.example:8443/',
    '52/',
    '52-3/',
  ],
])('a build with %o talks to %s', async (settings, address, tenant, subTenant) => {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(`VITE_ZOLT_${name}`, value)
  // Drops the modules loaded so far, so that the import below evaluates them again with the
  // stubbed settings.
  vi.resetModules()
  const { g: built } = await import('.')
  expect([built.VirtualDirectory, built.URL_CDSSERVER]).toEqual([address, `${address}cds/`])
  expect([built.LocalComId, built.SubLocalComId]).toEqual([tenant, subTenant])
  vi.unstubAllEnvs()
})

test('the device record has every field in order, "" for what is not known, and the host in place of an id', () => {
  vi.stubGlobal('location', { host: 'zolt.example' })
  d.AppVersion = '2.0.0'
  // Zero is a real latitude and must come out as "0", while the longitude, which is never set
  // here, becomes "".
  d.GeoLocLatitude = 0
  const record = d.GetPluginDetails()
  expect(Object.keys(record).join()).toBe(
    'UDID,DeviceModel,DeviceSerialNo,DeviceManufacturer,DevicePlatform,DevicePlatformVer,Longitude,Latitude,' +
      'AppName,AppVersion,AppVersionCode,AppPackageName,FCMRegKey,IP',
  )
  expect(record).toMatchObject({
    UDID: 'zolt.example',
    AppVersion: '2.0.0',
    Latitude: '0',
    Longitude: '',
    IP: '',
  })
  vi.unstubAllGlobals()
})

test('the state store gives a value, or all of it, as JSON keeps it', () => {
  expect(StateStoreService.set('theme', 'dark')).toBe('dark')
  // A function has no JSON form, so the next read drops this key.
  StateStoreService.set('lost', () => {})
  expect(StateStoreService.get('theme')).toBe('dark')
  // `fontSize` was never set, so the answer is the whole store, in which `lost` is gone.
  expect(StateStoreService.get('fontSize')).toEqual({ theme: 'dark' })
})
