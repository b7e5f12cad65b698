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
