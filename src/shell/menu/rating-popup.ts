import { BrowserService } from '@/core/browser'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { browser } from '@/platform/browser'
import { share } from '@/platform/files/share'
import { appStorePage, ownStorePage, playStoreWebPage } from '../public/broker/app-stores'
import type { DynamicMenuItem } from './menu-items'

/** Stars lead to the app's page in the store; feedback goes by mail. */
export class RatingPopup extends Model {
  isOpen = false
  rateUsHdr = ''
  /** Stars marked so far. */
  lastIndex = 0
  feedBackEmail = ''

  /** Also called when the sheet is dismissed by dragging. */
  setOpen(isOpen: boolean) {
    this.isOpen = isOpen
  }

  showRateUsPopUp(item?: DynamicMenuItem) {
    if (item) this.rateUsHdr = item.displayName
    this.isOpen = !this.isOpen
    this.lastIndex = 0
    this.feedBackEmail = settings.feedbackMail || this.feedBackEmail
  }

  rateThisApp(star: number) {
    this.lastIndex = star + 1
    const page = ownStorePage()
    if (page) void BrowserService.openBrowser('Market Apps', page, 1)
  }

  /** The subject carries the details that support would otherwise have to ask for. */
  sendFeedBack() {
    const platform = d.DevicePlatform.toUpperCase()
    const phone = [d.AppName, platform, d.DeviceModel, platform, d.DevicePlatformVersion].join('-')
    const subject = `${phone} App Version-${d.AppVersion} Build Version-${g.buildVersion} Feedback-${g.User.userId}`
    return browser.openOutside(`mailto:${this.feedBackEmail}?subject=${encodeURIComponent(subject)}`)
  }

  async shareWithFriends() {
    const title = settings.alertTitle || d.AppName
    await share({
      title: `${title} New Trading Application `,
      text: invitation(),
      dialogTitle: `Welcome to ${title}`,
    }).catch(() => undefined) // the user cancelled
  }
}

export function invitation() {
  const begin = `${d.AppName}: 'The next gen mobile trading app'. Download `
  if (settings.storeLink) return begin + settings.storeLink
  const onIphone = appStorePage()
  return `${begin}from Google Play Store : ${playStoreWebPage()}${onIphone && ` App Store : ${onIphone}`}`
}
