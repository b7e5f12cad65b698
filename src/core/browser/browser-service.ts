import { safely } from '@/core/screen/guard'
import { browser } from '@/platform/browser'
import { phoneKind } from '@/platform/runtime'
import { go } from '@/ui/stack'

type Mode = number | string | null

export interface OpenModes {
  /** On Android. */
  openmode?: Mode
  openmodeios?: Mode
}

const failed = (mode: Mode) => new RangeError(`no such way to open a page: ${String(mode)}`)

const open = (method: string, url: string, mode: Mode, clearCache: boolean) =>
  safely('browser-service', method, undefined, async () => {
    const way = mode == null || mode === '' ? 1 : Number(mode)
    if (way === 1) await browser.openOutside(url)
    else if (way === 2) await browser.openInApp(url, { clearCache })
    else throw failed(mode)
  })

/** Mode 1, or none: the phone's own browser; mode 2: the in-app browser. */
export const openBrowser = (_title: string, url: string, mode: Mode = null) =>
  open('openBrowser', url, mode, false)

/** The in-app browser starts without anything kept, or as a tab of the phone's browser when `asTab` is set. */
export const openBrowserURLHide = (
  _title: string,
  url: string,
  mode: Mode = null,
  _flag = 'Y',
  asTab: unknown = false,
) => (asTab && Number(mode) === 2 ? openCapBrowser(url) : open('openBrowserURLHide', url, mode, true))

export const openCapBrowser = (url: string) =>
  safely('browser-service', 'openCapBrowser', undefined, async () => {
    await browser.openTab(url)
  })

const isFrame = (mode?: Mode) => parseInt(String(mode), 10) === 0
const given = (mode: Mode | undefined, otherwise: number) => (mode == null || mode === '' ? otherwise : mode)

/** How a configured link opens on this phone. 0 is a frame inside the app; an iPhone also obeys the 0 of Android. */
export function openModeOf({ openmode, openmodeios }: OpenModes) {
  const own = phoneKind === 'ios' ? given(openmodeios, 2) : given(openmode, 1)
  return isFrame(openmode) || isFrame(own) ? 0 : own
}

/**
 * Opens a configured link as its configuration wants it on this phone. With `isFresh` the in-app browser starts without
 * anything kept.
 */
export function openLink(title: string, url: string, modes: OpenModes, { isFresh = false } = {}) {
  const mode = openModeOf(modes)
  if (mode === 0) go('iframe-container', { url, menuName: title })
  else void (isFresh ? openBrowserURLHide : openBrowser)(title, url, mode)
}
