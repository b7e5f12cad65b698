import { safely } from '@/core/screen/guard'
import { browser } from '@/platform/browser'

const pollMilliseconds = 200

/** The page's first value; or it was closed before it had one; or it could not be opened. */
export type PageOutcome = { state: 'value'; value: string } | { state: 'closed' } | { state: 'unopened' }

interface PollOptions {
  /** Closes the page and ends the wait, for a screen that is left. */
  signal?: AbortSignal
  /** How long the page stays in view after its value was read, in milliseconds. */
  closeAfter?: number | ((value: string) => number)
}

/** Opens a payment gateway's or a depository's page and runs `script` in it until that returns a text. Never rejects. */
export async function openAndPoll(
  url: string,
  script: string,
  { signal, closeAfter = 0 }: PollOptions = {},
): Promise<PageOutcome> {
  const page = url && (await safely('OutsidePage', 'openAndPoll', undefined, () => browser.openInApp(url)))
  if (!page) return { state: 'unopened' }

  return new Promise((resolve) => {
    let isOpen = true
    const close = () => {
      if (!isOpen) return
      isOpen = false
      safely('OutsidePage', 'close', undefined, () => page.close())
    }
    const finish = (outcome: PageOutcome) => {
      clearInterval(timer)
      signal?.removeEventListener('abort', abort)
      resolve(outcome)
    }
    const abort = () => {
      finish({ state: 'closed' })
      close()
    }
    const poll = async () => {
      // A script can't run while the page loads, which only means that there is no value yet.
      const found = await page.run(script).catch(() => undefined)
      const value = typeof found === 'string' ? found.trim() : ''
      if (!value) return
      finish({ state: 'value', value })
      setTimeout(close, typeof closeAfter === 'number' ? closeAfter : closeAfter(value))
    }
    const timer = setInterval(() => void poll(), pollMilliseconds)
    page.onExit(() => {
      isOpen = false
      finish({ state: 'closed' })
    })
    if (signal?.aborted) abort()
    else signal?.addEventListener('abort', abort)
  })
}

/** Opens a browser tab, which the app can't read, and waits until the user closes it. True when a page had loaded. */
export async function openTabAndWait(url: string): Promise<boolean> {
  const tab = url && (await safely('OutsidePage', 'openTabAndWait', undefined, () => browser.openTab(url)))
  if (!tab) return false
  return new Promise((resolve) => {
    let hasLoaded = false
    tab.onLoad(() => (hasLoaded = true))
    tab.onFinish(() => resolve(hasLoaded))
  })
}
