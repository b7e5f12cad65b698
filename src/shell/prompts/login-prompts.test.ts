// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { fingerprintEnableScreen } from '@/credentials/credentials.routes'
import { LoginPromptsComponent } from './login-prompts.component'

vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go: vi.fn() }))
vi.spyOn(CommonMethods, 'openAdvertisement').mockResolvedValue(true)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  g.User = Object.assign(new clsUser(), { userId: 'A' })
})
afterEach(() => vi.useRealTimers())

/** Places the widget on a tab, and waits until the biometric offer is due. */
async function place(ready: boolean) {
  const [props, emit] = [reactive({ ready }), vi.fn()]
  const prompts = make(LoginPromptsComponent, { props, emit })
  prompts.onCreate()
  await prompts.onWillEnter()
  await vi.advanceTimersByTimeAsync(1000)
  return { prompts, props, emit }
}

test('the banners wait until the tab is ready, and no other tab shows them again', async () => {
  const { prompts, props, emit } = await place(false)
  expect(prompts.isOpen).toBe(false)
  props.ready = true
  await vi.waitFor(() => expect(emit.mock.calls).toEqual([['openChange', true]]))
  expect((await place(true)).prompts.isOpen).toBe(false)
})

test.each([
  [1, 'true', undefined],
  [2, 'null', 'fngpopup'],
  [3, 'false', undefined],
] as const)(
  'answer %i to the biometric offer stores %s and ends it on all tabs',
  async (choice, stored, param) => {
    const key = `${c.LOCAL_STORAGE_FINGERPRINT_POPUP}_A`
    await LocalStorageService.setItem(key, 'earlier answer')
    const openEnrolment = vi.spyOn(fingerprintEnableScreen, 'go').mockClear()
    g.isFngStatus = true
    const { prompts } = await place(false)
    expect(prompts.fngPopUpDisplay).toBe(true)
    await prompts.showFingerPrintPopupOnLogin(choice)
    expect(String((await LocalStorageService.getItem(key)) ?? null)).toBe(stored)
    expect(openEnrolment.mock.lastCall?.[0]).toBe(param)
    expect([prompts.isOpen, (await place(false)).prompts.isOpen]).toEqual([false, false])
  },
)
