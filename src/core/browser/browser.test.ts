// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { faults } from '@/core/screen'
import { app } from '@/platform/app'
import { browser } from '@/platform/browser'
import { speech } from '@/platform/senses/speech'
import { BackButtonService, BrowserService, SpeechService } from '.'

const { showAtBottom, showAlertWithCallback, root, go, device } = vi.hoisted(() => ({
  showAtBottom: vi.fn(),
  showAlertWithCallback: vi.fn(async () => true),
  root: vi.fn(),
  go: vi.fn(),
  device: { phoneKind: 'android' },
}))
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom }, AlertService: { showAlertWithCallback } }))
vi.mock('@/ui/stack', () => ({ root, go }))
vi.mock('@/platform/runtime', async (original) => ({
  ...(await original<object>()),
  get phoneKind() {
    return device.phoneKind
  },
}))

faults.report = () => {}
afterEach(() => {
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

test.each([
  [undefined, false, ['openOutside']],
  ['1', true, ['openOutside']],
  ['2', false, ['openInApp']],
  [2, true, ['openTab']],
  [3, false, []],
])('the mode %j (as a tab: %s) opens %j', async (mode, asTab, expected) => {
  const opened: string[] = []
  for (const way of ['openOutside', 'openInApp', 'openTab'] as const)
    vi.spyOn(browser, way).mockImplementation(async () => opened.push(way) as never)
  await BrowserService.openBrowserURLHide('', 'https://broker.example', mode, 'Y', asTab)
  expect(opened).toEqual(expected)
})

test.each([
  ['ios', { openmode: 1, openmodeios: '0' }, 'frame'],
  ['ios', { openmode: '0', openmodeios: 2 }, 'frame'],
  ['ios', { openmode: 1 }, 'in app'],
  ['android', { openmode: 1, openmodeios: 0 }, 'outside'],
  ['android', {}, 'outside'],
])('on %s a link with %j opens: %s', (phoneKind, modes, expected) => {
  device.phoneKind = phoneKind
  const opened: string[] = []
  go.mockImplementation(() => opened.push('frame'))
  vi.spyOn(browser, 'openInApp').mockImplementation(async () => opened.push('in app') as never)
  vi.spyOn(browser, 'openOutside').mockImplementation(async () => void opened.push('outside'))
  BrowserService.openLink('Re-KYC', 'https://broker.example', modes)
  device.phoneKind = 'android'
  expect(opened).toEqual([expected])
})

test.each([
  [{ heard: ['nifty 26th january futures', 'fifty'] }, 'NIFTY 26TH JAN FUT', ['Try saying something']],
  [{ heard: ['crude oil gas july july'], allowed: false }, 'CRUDE OILGAS JUL JULY', []],
  [{ heard: new Error('No match') }, undefined, ['Try saying something']],
  [{ allowed: false, granted: false }, undefined, ['You need to give permission for voice.']],
  [{ available: false }, undefined, ['Speech recognition not available.']],
])('a phone with %j hears %j and says %j', async (phone, text, said) => {
  const { available, allowed, granted, heard } = {
    available: true,
    allowed: true,
    granted: true,
    heard: [],
    ...phone,
  }
  vi.spyOn(speech, 'available').mockResolvedValue(available)
  vi.spyOn(speech, 'allowed').mockResolvedValue(allowed)
  vi.spyOn(speech, 'ask').mockResolvedValue(granted)
  vi.spyOn(speech, 'listen').mockImplementation(() =>
    heard instanceof Error ? Promise.reject(heard) : Promise.resolve(heard),
  )
  expect(await SpeechService.ShowVoiceModel('LookupPage')).toBe(text)
  expect(showAtBottom.mock.calls.flat()).toEqual(said)
})

test('an iPhone complains only when a search has ended without a text, and stops no other search', async () => {
  device.phoneKind = 'ios'
  vi.useFakeTimers()
  const after = (time: number, words: string[]) =>
    new Promise<string[]>((resolve) => setTimeout(resolve, time, words))
  const stop = vi.spyOn(speech, 'stop').mockResolvedValue()
  const listen = vi.spyOn(speech, 'listen')
  const complaint = 'Voice command not captured. Try saying something again.'

  // The first ends by itself, the second understands its words after it was told to stop. The plugin refuses a third
  // meanwhile, for an impatient second tap.
  listen.mockReturnValueOnce(after(1000, [])).mockReturnValueOnce(after(6900, ['nifty']))
  listen.mockRejectedValueOnce(new Error('Speech recognition is already running.'))
  void SpeechService.ShowVoiceModel('LookupPage')
  await vi.advanceTimersByTimeAsync(2000)
  expect(showAtBottom).toHaveBeenLastCalledWith(complaint)
  const second = SpeechService.ShowVoiceModel('LookupPage')
  void SpeechService.ShowVoiceModel('LookupPage')
  await vi.advanceTimersByTimeAsync(2900)
  expect(stop).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  expect(stop).toHaveBeenCalledOnce()
  expect(await second).toBe('NIFTY')
  expect(showAtBottom).toHaveBeenLastCalledWith('Try saying something')
  vi.useRealTimers()
  device.phoneKind = 'android'
})

test.each<['WATCHLIST' | 'MARKET' | 'ORDERS', () => Promise<boolean>, number[]]>([
  ['WATCHLIST', async () => true, [0, 1]],
  ['MARKET', async () => true, [1, 0]],
  ['MARKET', async () => false, [0, 1]],
  ['ORDERS', () => Promise.reject(new Error('unreadable')), [0, 0]],
])(
  'the back key on %s leads to the watchlist, out of the app or nowhere (%#)',
  async (screen, exist, expected) => {
    const exit = vi.spyOn(app, 'exit').mockResolvedValue()
    BackButtonService.watchlists.exist = exist
    await BackButtonService.backButton(screen)
    expect([root.mock.calls.length, exit.mock.calls.length]).toEqual(expected)
  },
)
