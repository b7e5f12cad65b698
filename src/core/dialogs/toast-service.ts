import { watch } from 'vue'
import * as BrowserService from '@/core/browser/browser-service'
import { CommonMethods } from '@/core/common'
import { clsConstants } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { toast, type Opened, type ToastOptions } from '@/ui/overlays'
import { current } from '@/ui/stack'

/** How long a message is shown, in milliseconds. */
export const toastServiceTimer = 3000

type Done = (() => unknown) | undefined

/** The open toasts with their messages, the topmost one last. */
const onShow = new Map<Opened<boolean>, string>()

/** `closed` receives the value of the tapped button. Nothing that fails here reaches the caller. */
function show(message: string, options: ToastOptions<boolean>, closed?: (tapped?: boolean) => unknown) {
  return safely('toastservice', 'show', undefined, () => {
    const opened = toast(message, options)
    onShow.set(opened, message)
    void safely('toastservice', 'closed', undefined, async () => {
      const tapped = await opened.result.finally(() => onShow.delete(opened))
      await closed?.(tapped)
    })
    return opened
  })
}

const close = async (opened?: Opened<boolean>) => opened?.close().catch(() => undefined)

let brief: Opened<boolean> | undefined

const at = (position: 'top' | 'middle' | 'bottom') => (message: string) => {
  brief = show(message, { position, duration: toastServiceTimer })
}
export const showAtTop = at('top')
export const showAtMiddle = at('middle')
export const showAtBottom = at('bottom')

/** Closes the last of these early, such as the refusal of an attempt that has been made again and has succeeded. */
export const endBrief = () => close(brief)

export function showAtBottomWithTimeOption(message: string, duration: number) {
  show(message, { duration })
}

const button = (text?: string) => [{ text: text || 'Ok', value: true }]

/** Stays until its button is tapped, unless it is given a time; `onDismiss` runs however it closes. */
export function showWithButton(message: string, onDismiss?: Done, text?: string, duration = 0) {
  return show(message, { duration, buttons: button(text) }, () => onDismiss?.())
}

/** For what may come many times: as `showWithButton`, but closing it shows the one of its pile before it. */
export function showInPile(message: string, pile: string) {
  show(message, { duration: 0, buttons: button(), pile })
}

/** As `showWithButton`, but only the button runs something. */
export function showWithUndoButton(message: string, onButton?: Done, text?: string, duration = 0) {
  show(message, { duration, buttons: button(text) }, (tapped) => tapped && onButton?.())
}

let standing: Opened<boolean> | undefined

/** Stays as long as the screen does, or until the next of its kind would cover it. */
export function showWithButtonDismissOnPageChange(message: string, onDismiss?: Done) {
  void close(standing)
  const stop = watch(current, () => void close(opened))
  const opened = show(message, { duration: 0 }, () => {
    stop()
    return onDismiss?.()
  })
  standing = opened
}

export function showWithTwoButton(
  header: string,
  message: string,
  [view, dismiss]: string[] = [],
  duration?: number,
  onView?: Done,
  { pile, onDismiss }: { pile?: string; onDismiss?: Done } = {},
) {
  const buttons = [
    { text: view || 'View', value: true },
    { text: dismiss || 'Dismiss', value: false },
  ]
  const options = { header, duration: duration || toastServiceTimer, buttons, stacked: true, pile }
  show(message, options, (wanted) => (wanted ? onView?.() : wanted === false && onDismiss?.()))
}

/** Closes the topmost toast. */
export const dismissed = () => close([...onShow.keys()].at(-1))

/** Closes the toasts with this message, which is no longer true. */
export function withdraw(message: string) {
  for (const [opened, shown] of onShow) if (shown === message) void close(opened)
}

/** Opens the broker's page on which a client asks for further segments. */
export const openURLToSubscribeSegment = () =>
  safely('toastservice', 'openURLToSubscribeSegment', undefined, () => {
    const { reekycurl, reekyctitle = '', openmode, openmodeios } = settings.accountOpening ?? {}
    if (!reekycurl) return
    const link = CommonMethods.createDynamicUrl(reekycurl).replace(clsConstants.C_S_LINK_REQUEST_TYPE, 'R')
    BrowserService.openLink(reekyctitle, link, { openmode, openmodeios })
  })
