import { BrowserService } from '@/core/browser'
import type { Banner } from '@/core/settings.types'

/** Opens the page that one of the broker's banners links to, if it has a link. */
export function openBanner({ link }: Banner) {
  if (typeof link === 'string' && link) void BrowserService.openBrowser('', link, 1)
}
