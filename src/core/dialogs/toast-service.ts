import { watch } from 'vue'
import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { toast, type Opened, type ToastOptions } from '@/ui/overlays'
import { current } from '@/ui/stack'

/** How long a message stands, in milliseconds. */
export const toastServiceTimer = 3000

type Done = (() => unknown) | undefined

let top: Opened<unknown> | undefined

function show<T>(message: string, options?: ToastOptions<T>) {
  const opened = toast(message, options)
  top = opened
  return opened
}

const run = (done: Done) => done && safely('toastservice', 'callback', undefined, done)

const at = (position: 'top' | 'middle' | 'bottom') => (message: string) => {
  show(message, { position })
}
export const showAtTop = at('top')
export const showAtMiddle = at('middle')
export const showAtBottom = at('bottom')

export function showAtBottomWithTimeOption(message: string, duration: number) {
  show(message, { duration })
}

/** Stays until its button is tapped, unless it is given a time; `onDismiss` runs however it closes. */
export function showWithButton(message: string, onDismiss?: Done, text?: string, duration = 0) {
  const buttons = [{ text: text || 'Ok', value: true }]
  void show(message, { duration, buttons }).result.then(() => run(onDismiss))
}

/** As `showWithButton`, but only the button runs something. */
export function showWithUndoButton(message: string, onButton?: Done, text?: string, duration = 0) {
  const buttons = [{ text: text || 'Ok', value: true }]
  void show(message, { duration, buttons }).result.then((tapped) => tapped && run(onButton))
}

/** Stays as long as the screen does. */
export function showWithButtonDismissOnPageChange(message: string, onDismiss?: Done) {
  const opened = show(message, { duration: 0 })
  const stop = watch(current, () => void opened.close())
  void opened.result.then(() => {
    stop()
    return run(onDismiss)
  })
}

export function showWithTwoButton(
  header: string,
  message: string,
  [view = 'View', dismiss = 'Dismiss']: string[] = [],
  duration = toastServiceTimer,
  onView?: Done,
) {
  const buttons = [
    { text: view, value: true },
    { text: dismiss, value: false },
  ]
  void show(message, { header, duration, buttons, stacked: true }).result.then(
    (wanted) => wanted && run(onView),
  )
}

/** Closes the topmost toast. */
export async function dismissed() {
  await top?.close().catch(() => undefined)
}

/** Opens the broker's page on which a client asks for further segments. */
export const openURLToSubscribeSegment = () =>
  safely('toastservice', 'openURLToSubscribeSegment', undefined, () => {
    const { reekycurl, reekyctitle = '', openmode, openmodeios } = settings.accountOpening ?? {}
    if (!reekycurl) return
    const link = CommonMethods.createDynamicUrl(reekycurl).replace(clsConstants.C_S_LINK_REQUEST_TYPE, 'R')
    BrowserService.openLink(reekyctitle, link, { openmode, openmodeios })
  })
