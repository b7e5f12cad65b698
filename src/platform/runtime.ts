import { Capacitor } from '@capacitor/core'

export type PhoneKind = 'android' | 'ios'

/** True in the phone's web view, false in a browser that plays a phone (and in unit tests). */
export const onPhone = Capacitor.isNativePlatform()

/** The phone that the app runs on, or that the browser plays: `?phone=ios` or `?phone=android`, kept for the tab. */
export const phoneKind: PhoneKind = onPhone ? (Capacitor.getPlatform() as PhoneKind) : simulatedKind()

function simulatedKind(): PhoneKind {
  if (typeof location === 'undefined' || typeof sessionStorage === 'undefined') return 'android'
  const asked = new URLSearchParams(location.search).get('phone')
  if (asked === 'ios' || asked === 'android') sessionStorage.setItem('phone', asked)
  return sessionStorage.getItem('phone') === 'ios' ? 'ios' : 'android'
}
