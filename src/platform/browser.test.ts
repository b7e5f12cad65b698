// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { browser } from './browser'

const open = vi.spyOn(window, 'open').mockReturnValue(null)
beforeEach(() => void open.mockClear())

test.each([
  'https://broker.example/a?b=1&c=2#d',
  'tel:+9122400000',
  'mailto:help@broker.example?subject=Zolt%202',
  'geo:19.07,72.87',
  'upi://pay?pa=broker@bank&am=100.00',
  'market://details?id=app.zolt',
  'itms-apps://store.example/in/app/id1',
])('%s is handed to the system unchanged', async (url) => {
  await browser.openOutside(url)
  expect(open.mock.lastCall?.[0]).toBe(url)
})

test.each([
  'intent://x#Intent;package=evil;end',
  'javascript:alert(1)',
  ' Java\nScript:alert(1)',
  'data:text/html,x',
  'file:///etc/hosts',
  '',
])('%j is refused', async (url) => {
  await expect(browser.openOutside(url)).rejects.toMatchObject({ kind: 'refused' })
  expect(open).not.toHaveBeenCalled()
})
