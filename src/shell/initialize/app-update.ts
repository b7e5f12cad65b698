import { BrowserService } from '@/core/browser'
import { AlertService } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { app } from '@/platform/app'
import { device } from '@/platform/device'
import { phoneKind } from '@/platform/runtime'
import { appStorePage, playStoreWebPage } from '../public/broker/app-stores'

const open = (url: string) => void BrowserService.openBrowser('Market Apps', url, 1)

/** Offers the app's update. With `force` the dialog cannot be dismissed. */
export async function showAppUpdatePopup(force: boolean) {
  const title = 'New Update Available !'
  const text = g.dMsgMaster.getItem('APP03') ?? ''
  const update = () => open(phoneKind === 'ios' ? appStorePage() : playStoreWebPage())
  if (force) return AlertService.showAlertConfirmWithSingleButton(title, text, 'Update', update)
  if (await askToGoOn(title, text, ['Update', 'Cancel'])) update()
}

/** Compares the app with the lowest version that the broker still serves. */
export async function versionNoCheck() {
  const info = await app.info()
  const lowest = phoneKind === 'ios' ? settings.lowestIosVersion : settings.lowestAndroidVersion
  if (isOutdated(info, lowest)) await showAppUpdatePopup(settings.forcesUpdate)
}

/**
 * Brokers name a version ("1.2.10") or the stores' build number ("57"), which says nothing about the version.
 * 1.3.0 is newer than 1.2.10.
 */
export function isOutdated({ version, build }: { version: string; build: string }, lowest: string) {
  const numbers = (text: string) => text.split('.').map((part) => parseInt(part, 10))
  const [own, wanted] = [numbers(lowest.includes('.') ? version : build), numbers(lowest)]
  const at = wanted.findIndex((part, i) => part !== (own[i] ?? 0))
  return at >= 0 && (own[at] ?? 0) < wanted[at]!
}

/** Warns of an outdated web view. Android only: on iOS it cannot be updated separately. */
export async function warnOfOldWebView() {
  if (phoneKind !== 'android' || !settings.warnsOfOldWebView) return
  const major = (version: string) => parseInt(version, 10)
  const present = d.DeviceWebViewVersion || (await device.info()).webViewVersion
  const isFine = !(major(settings.lowestWebViewVersion) > major(present))
  if (present && isFine) return
  const question = 'Your installed WebView version is out of date, would you like to update it ?'
  if (await askToGoOn('Android WebView !!!', question, ['Yes', 'No'])) open(settings.webViewUrl)
}
