import { Capacitor } from '@capacitor/core'

export type PhoneKind = 'android' | 'ios'

/**
 * True in a phone's web view, false in a browser and in unit tests, where the device is simulated. In a release build
 * it is the constant `true`, so the bundler drops every simulated branch.
 */
export const onPhone = import.meta.env.MODE === 'release' || Capacitor.isNativePlatform()

/** The operating system. In a browser, `?phone=ios` or `?phone=android` chooses it for the life of the tab. */
export const phoneKind: PhoneKind = onPhone ? (Capacitor.getPlatform() as PhoneKind) : simulatedKind()

function simulatedKind(): PhoneKind {
  if (typeof location === 'undefined' || typeof sessionStorage === 'undefined') return 'android'
  const asked = new URLSearchParams(location.search).get('phone')
  if (asked === 'ios' || asked === 'android') sessionStorage.setItem('phone', asked)
  return sessionStorage.getItem('phone') === 'ios' ? 'ios' : 'android'
}
