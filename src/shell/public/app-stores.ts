import { settings } from '@/core/settings'
import { d } from '@/core/state'
import { phoneKind } from '@/platform/runtime'

// The app's pages in the stores.

const onAndroid = () => `id=${d.AppPackageName}&utm_source=android`

/** For a browser, so that it can be shared. */
export const playStoreWebPage = () => `https://play.google.com/store/apps/details?${onAndroid()}`

/** "" while the broker's configuration has no id. */
export const appStorePage = () => {
  const id = settings.iosAppId.trim()
  return id && `itms-apps://apps.apple.com/in/app/${id}`
}

/** The link that opens this device's store app. */
export const ownStorePage = () => (phoneKind === 'ios' ? appStorePage() : `market://details?${onAndroid()}`)
