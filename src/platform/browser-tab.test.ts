// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { browser } from './browser'

const heard = vi.hoisted(() => new Map<string, () => void>())
const plugin = vi.hoisted(() => ({
  addListener: async (event: string, listener: () => void) => {
    heard.set(event, listener)
    return { remove: async () => void heard.delete(event) }
  },
  removeAllListeners: async () => undefined,
  open: async () => undefined,
}))
vi.mock('@capacitor/browser', () => ({ Browser: plugin }))
vi.mock('@capacitor/app', () => ({ App: plugin }))
const { getInfo } = vi.hoisted(() => ({ getInfo: vi.fn() }))
vi.mock('@capacitor/device', () => ({ Device: { getInfo } }))
vi.mock('./runtime', async (original) => ({ ...(await original<object>()), onPhone: true }))

test('on Android a tab loads, and ends when the app is in front again, also if the plugin is silent', async () => {
  const [loaded, finished] = [vi.fn(), vi.fn()]
  const tab = await browser.openTab('https://depository.example/')
  tab.onLoad(loaded)
  tab.onFinish(finished)
  await vi.waitFor(() => expect(heard.has('resume')).toBe(true))
  expect(loaded).toHaveBeenCalledOnce()
  expect(finished).not.toHaveBeenCalled()
  heard.get('resume')!()
  expect(finished).toHaveBeenCalledOnce()
})

test.each([
  ['8.1.0', 'no'],
  ['10', 'no'],
  ['11', 'yes'],
])(
  'Android %s: only the page that asks for it starts without cookies; full screen: %s',
  async (osVersion, fullscreen) => {
    getInfo.mockResolvedValue({ osVersion })
    // The plugin keeps what one page has set for all later ones.
    const kept: Record<string, string> = {}
    const open = (_url: string, _target: string, options: string) => {
      Object.assign(kept, Object.fromEntries(options.split(',').map((option) => option.split('='))))
      return { addEventListener() {} }
    }
    vi.stubGlobal('cordova', { InAppBrowser: { open } })
    document.dispatchEvent(new Event('deviceready'))
    await browser.openInApp('https://bank.example/', { clearCache: true })
    expect(kept).toMatchObject({ clearcache: 'yes', fullscreen })
    await browser.openInApp('https://bank.example/')
    expect(kept).toMatchObject({ clearcache: 'no', fullscreen })
  },
)
