import { BrowserService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'

/**
 * Opens a page that a message of the broker links to, in the phone's browser. The phone itself would also take
 * addresses that call a number or start a payment.
 */
export function openWebPage(address: string) {
  if (/^https?:\/\//i.test(address.trim())) return BrowserService.openBrowser('', address.trim(), 1)
  toastservice.showAtBottom('This page cannot be opened.')
  return undefined
}
