import { BrowserService } from '@/core/browser'
import { AlertService } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { app } from '@/platform/app'
import { device } from '@/platform/device'
import { phoneKind } from '@/platform/runtime'
import { appStorePage, playStoreWebPage } from '../public/broker/app-stores'

const open = (url: string) => void BrowserService.openBrowser('Market Apps', url, 1)

/** Offers the app's update. With `force` the dialog cannot be dismissed. */
export function showAppUpdatePopup(force: boolean) {
  const title = 'New Update Available !'
  const text = g.dMsgMaster.getItem('APP03') ?? ''
  const update = () => open(phoneKind === 'ios' ? appStorePage() : playStoreWebPage())
  return force
    ? AlertService.showAlertConfirmWithSingleButton(title, text, 'Update', update)
    : AlertService.showAlertConfirmWithButtons(title, text, ['Update', 'Cancel'], update)
}

/** Compares the app with the lowest version that the broker still serves. */
export async function versionNoCheck() {
  const { build } = await app.info()
  const lowest = phoneKind === 'ios' ? settings.lowestIosVersion : settings.lowestAndroidVersion
  if (build && isOlder(build, lowest)) await showAppUpdatePopup(settings.forcesUpdate)
}

/** 1.3.0 is newer than 1.2.10; a plain build number is compared with a version's digits as one number. */
export function isOlder(build: string, lowest: string) {
  const numbers = (text: string) => text.split('.').map((part) => parseInt(part, 10))
  if (build.includes('.') && lowest.includes('.')) {
    const [own, wanted] = [numbers(build), numbers(lowest)]
    const at = wanted.findIndex((part, i) => part !== (own[i] ?? 0))
    return at >= 0 && (own[at] ?? 0) < wanted[at]!
  }
  const asOne = (text: string) => parseInt(text.replaceAll('.', ''), 10)
  return asOne(build) < asOne(lowest)
}

/** Warns of an outdated web view. Android only: on iOS it cannot be updated separately. */
export async function warnOfOldWebView() {
  if (phoneKind !== 'android' || !settings.warnsOfOldWebView) return
  const major = (version: string) => parseInt(version, 10)
  const present = d.DeviceWebViewVersion || (await device.info()).webViewVersion
  const isFine = !(major(settings.lowestWebViewVersion) > major(present))
  if (present && isFine) return
  await AlertService.showAlertConfirmWithButtons(
    'Android WebView !!!',
    'Your installed WebView version is out of date, would you like to update it ?',
    ['Yes', 'No'],
    () => open(settings.webViewUrl),
  )
}
