import { BrowserService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { go } from '@/ui/stack'

/** Opens the exchange's page on which a fund order is paid, where the broker's setting wants it. */
export function openPaymentPage(link: string) {
  if (!/^https?:\/\//i.test(link)) return toastservice.showAtBottom('This page cannot be opened.')
  const mode = settings.fundPaymentMode
  if (mode === 1 || mode === 2) void BrowserService.openBrowser('', link, mode)
  else go('iframe-container', { url: link, menuName: '' })
}
