import { BrowserService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { browser } from '@/platform/browser'
import { lifecycle } from '@/platform/lifecycle'
import { go } from '@/ui/stack'

/**
 * Opens the exchange's page on which a fund order is paid, where the broker's setting wants it. `onReturn` is called when
 * the user comes back from a browser. A frame inside the app is a screen of its own, so the caller's is entered again.
 */
export function openPaymentPage(link: string, onReturn: () => unknown = () => {}) {
  if (!/^https?:\/\//i.test(link)) return toastservice.showAtBottom('This page cannot be opened.')
  const mode = settings.fundPaymentMode
  if (mode === 1) {
    const stop = lifecycle.onResume(() => {
      stop()
      onReturn()
    })
    void BrowserService.openBrowser('', link, mode)
  } else if (mode === 2) {
    void safely('pay-order', 'openPaymentPage', undefined, async () => {
      const page = await browser.openInApp(link)
      page.onExit(() => void onReturn())
    })
  } else go('iframe-container', { url: link, menuName: '' })
}
