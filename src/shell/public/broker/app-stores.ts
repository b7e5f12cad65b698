import { settings } from '@/core/settings'
import { d } from '@/core/state'
import { build } from '@/core/state/build'
import { phoneKind } from '@/platform/runtime'

// The app's pages in the stores.

const onAndroid = () => `id=${d.AppPackageName}&utm_source=android`

/** For a browser, so that it can be shared. */
export const playStoreWebPage = () => `${build.playStore}/store/apps/details?${onAndroid()}`

/** The link that opens another app's page in this device's store. */
export const storePageOf = (app: string) =>
  phoneKind === 'ios'
    ? `itms-apps://apps.apple.com/in/app/id${encodeURIComponent(app.trim())}`
    : `market://details?id=${encodeURIComponent(app.trim())}&utm_source=android`

/** "" while the broker's configuration has no id. */
export const appStorePage = () => {
  const id = settings.iosAppId.trim()
  return id && `itms-apps://apps.apple.com/in/app/${id}`
}

/** The link that opens this device's store app. */
export const ownStorePage = () => (phoneKind === 'ios' ? appStorePage() : `market://details?${onAndroid()}`)
