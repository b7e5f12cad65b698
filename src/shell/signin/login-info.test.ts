// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { browser } from '@/platform/browser'
import { LoginInfo } from './login-info'

const { getStaticFile, go } = vi.hoisted(() => ({
  getStaticFile: vi.fn<(url: string) => Promise<string>>(),
  go: vi.fn(),
}))
vi.mock('@/core/http', async (load) => ({ ...(await load<object>()), HttpService: { getStaticFile } }))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), go }))

beforeEach(() => {
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_CDN_BASE_PATH', 'https://content.example/')
})

test('a file that hangs or fails holds up no other', async () => {
  const times = [
    { ExchnageName: 'NSE', Open: '09:15:00', Close: '15:30', AmoOpen: '16:00', AmoClose: '08:59' },
  ]
  getStaticFile.mockImplementation((url) => {
    if (url.endsWith(c.C_S_BROKER_INFO_FILE)) return new Promise(() => {})
    if (url.endsWith(c.C_S_ABOUTUS_FILE)) return Promise.reject(new Error('gone'))
    return Promise.resolve(JSON.stringify(times))
  })
  const info = new LoginInfo()
  void info.load()
  await vi.waitFor(() =>
    expect(info.exchangeTimeData).toMatchObject([{ marketOpen: '09:15 AM', marketClose: '15:30 PM' }]),
  )
})

const opening = { ekyctext: 'New here?', ekycurl: 'https://open.example/', ekyctitle: 'Open' }

test.each([
  [
    { APP_EKYC_INFO: { ...opening, openmode: 0 } },
    ['iframe-container', { url: opening.ekycurl, menuName: 'Open' }],
  ],
  [{ APP_EKYC_INFO: opening, APP_REGISTER_LINK: 'https://call.example/' }, [opening.ekycurl]],
  [
    { APP_EKYC_INFO: { ekycurl: opening.ekycurl }, APP_REGISTER_LINK: 'https://call.example/' },
    ['https://call.example/'],
  ],
  [{}, [c.C_S_PAGE_ROUTE_REGISTER]],
])('with %j registering leads to %j', (configuration, wanted) => {
  for (const [key, value] of Object.entries(configuration))
    g.dConfigMaster.Add(key, typeof value === 'string' ? value : JSON.stringify(value))
  go.mockClear()
  vi.spyOn(browser, 'openOutside').mockImplementation(async (url) => void go(url))
  new LoginInfo().doRegistration()
  expect(go.mock.calls).toEqual([wanted])
})
