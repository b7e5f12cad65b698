const playStore = (id: string) => `https://play.google.com/store/apps/details?id=${id}&hl=en_IN&gl=US`
const appStore = (app: string) => `https://apps.apple.com/us/app/${app}`

/** The store pages of two free authenticator apps. */
export const authenticators = {
  google: {
    android: playStore('com.google.android.apps.authenticator2'),
    ios: appStore('google-authenticator/id388497605'),
  },
  microsoft: {
    android: playStore('com.azure.authenticator'),
    ios: appStore('microsoft-authenticator/id983156458'),
  },
}
export type Authenticator = keyof typeof authenticators
