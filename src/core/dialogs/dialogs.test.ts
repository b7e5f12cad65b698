// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { h, render, type Component } from 'vue'
import { d } from '@/core/state'
import type { Question } from '@/ui/overlays'
import { opened } from '@/ui/overlays/opened'
import { AlertService, LoaderServicesProvider as loader, toastservice } from '.'

/** Stands for one of Ionic's overlays, which take a moment to be made. */
class Overlay {
  isOpen = false
  private end = (_: { data?: unknown; role?: string }) => {}
  private readonly gone = new Promise<{ data?: unknown; role?: string }>((resolve) => (this.end = resolve))

  constructor(readonly asked: unknown) {}

  present = async () => void (this.isOpen = true)
  onDidDismiss = () => this.gone
  dismiss = async (data?: unknown, role?: string) => {
    this.isOpen = false
    this.end({ data, role })
    return true
  }
}

let overlays: Overlay[] = []
function open(asked: unknown) {
  const overlay = new Overlay(asked)
  overlays.push(overlay)
  return opened(moment().then(() => overlay))
}
vi.mock('@/ui/overlays', () => ({ dialog: open, toast: open, busy: open }))
vi.mock('./sanitize', () => ({ sanitize: undefined }))

const moment = () => new Promise((resolve) => setTimeout(resolve))
const onShow = async () => (await moment(), overlays.filter(({ isOpen }) => isOpen))
const question = () => overlays.at(-1)!.asked as Question<unknown>

beforeEach(() => void (overlays = []))

// What the sanitiser lets through is tested in a real browser: e2e/core/rich-text.spec.ts.
test.each([
  ['price < 100', 'price &lt; 100'],
  ['Margin <b>short</b><br>by 5 &amp; more', 'Margin short\nby 5 &amp; more'],
  ['<img src=x onerror="steal()"><script>steal()</script>Hello', 'Hello'],
])('until the sanitiser is there, the message %s is shown as %s', async (message, shown) => {
  await AlertService.showAlert(message)
  const page = document.createElement('div')
  render(h(question().message as Component), page)
  expect(page.querySelector('.z-message')?.innerHTML).toBe(shown)
})

test('an empty title is the name of the app; without one there is none', async () => {
  d.AppName = 'On the phone'
  await AlertService.showAlert('a')
  await AlertService.showAlert('a', '')
  void AlertService.showAlertWithCallback('a', '')
  const titles = overlays.map(({ asked }) => (asked as Question<unknown>).title)
  expect(titles).toEqual([undefined, 'Zolt', 'On the phone'])
})

test.each([
  [['Yes', 'No'], 'Yes', ['first']],
  [['', 'Ok'], 'Ok', ['second']],
  [['Ok', ''], 'backdrop', ['second']],
  [['Yes', 'No'], 'back', []],
])('of the buttons %j, %s runs %j', async (texts, tap, expected) => {
  const ran: string[] = []
  const note = (name: string) => () => ran.push(name)
  await AlertService.showAlertConfirmWithButtons('', 'Sure?', texts, note('first'), note('second'))
  const { buttons } = question()
  expect(buttons.map(({ text }) => text)).toEqual(texts.filter(Boolean))
  const button = buttons.find(({ text }) => text === tap)
  await overlays[0]!.dismiss(button && { value: button.value }, button ? undefined : tap)
  await moment()
  expect(ran).toEqual(expected)
})

test.each(['back', 'backdrop', 'session'])(
  'a notice that is waited for ends when closed by %s',
  async (role) => {
    const closed = AlertService.showAlertCallbackWithSingleButton('Not authorised')
    await moment()
    await overlays[0]!.dismiss(undefined, role)
    expect(await closed).toBe(true)
  },
)

test('a tap beside a question means no', async () => {
  const { showAlertWithCallback, showAlertWithCallbackCancelFirst } = AlertService
  const answers = [showAlertWithCallback('Close the account?'), showAlertWithCallbackCancelFirst('Log off?')]
  await moment()
  for (const overlay of overlays) await overlay.dismiss(undefined, 'backdrop')
  expect(await Promise.all(answers)).toEqual([false, false])
})

test('a reply that is faster than the busy overlay leaves none behind', async () => {
  void loader.showLoader()
  await loader.hideLoader()
  expect(await onShow()).toEqual([])
})

test('the busy overlay stays until the last of those who wait is done', async () => {
  await Promise.all([loader.showLoader(), loader.showLoader()])
  await loader.hideLoader()
  expect(await onShow()).toHaveLength(1)
  await loader.hideLoader()
  expect(await onShow()).toEqual([])
})

test('a show that was never hidden does not hold up the next overlay once its time is over', async () => {
  await loader.showLoader()
  await overlays[0]!.dismiss()
  await moment()
  await loader.showLoader()
  expect(await onShow()).toHaveLength(1)
  await loader.hideLoader()
  expect(await onShow()).toEqual([])
})

test('of two failed logins only the last one stands, and it can be closed after other messages have gone', async () => {
  const closed = vi.fn()
  toastservice.showWithButtonDismissOnPageChange('2 attempts left')
  toastservice.showWithButtonDismissOnPageChange('1 attempt left', closed)
  toastservice.showAtBottom('You are now online.')
  await moment()
  await overlays[2]!.dismiss()
  expect((await onShow()).map(({ asked }) => asked)).toEqual(['1 attempt left'])
  await toastservice.dismissed()
  expect(await onShow()).toEqual([])
  expect(closed).toHaveBeenCalledOnce()
})

test('a message that is no longer true closes, and the others stay', async () => {
  for (const text of ['No Internet', 'Saved', 'No Internet']) toastservice.showAtBottom(text)
  toastservice.withdraw('No Internet')
  expect((await onShow()).map(({ asked }) => asked)).toEqual(['Saved'])
})

test('the refusal of an earlier attempt makes way for the success, and a notice with a button stays', async () => {
  toastservice.showWithButton('Alert Triggered')
  toastservice.showAtBottom('Unable to proceed.')
  await toastservice.endBrief()
  expect((await onShow()).map(({ asked }) => asked)).toEqual(['Alert Triggered'])
})

test('a double tap opens a plain alert once; it can be shown again when it was closed', async () => {
  for (const _ of [1, 2]) {
    void AlertService.showAlert('Register now')
    void AlertService.showAlert('Register now')
    const shown = await onShow()
    expect(shown).toHaveLength(1)
    await shown[0]!.dismiss()
    await moment()
  }
})
