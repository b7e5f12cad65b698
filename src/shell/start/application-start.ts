import { atMost } from '@/core/at-most'
import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import { device } from '@/platform/device'
import { keepAwake } from '@/platform/display/keep-awake'
import { orientation } from '@/platform/display/orientation'
import { setTextZoom } from '@/platform/display/text-zoom'
import { checkServer } from '@/platform/health-check'
import { phoneKind } from '@/platform/runtime'
import { root } from '@/ui/stack'
import { backButtonEvent } from '../events/back-key'
import { setUpDeepLinks } from '../events/deep-links'
import { setKeyboardListner } from '../events/keyboard'
import { listenToLiveNotices } from '../events/live-notices'
import { checkNetwork } from '../events/network'
import { registerTopicChangeHandler } from '../events/push-topics'
import { listenToSessionExpiry } from '../events/session-expiry'
import { resumePendingLogouts } from '../session/saved/pending-logouts'
import { setGeolocation, setIPAddress } from './device-details'
import { openNetworkError, openStart } from './first-route'
import { hideSplash } from './splash'

/** Starts the app only if the server's certificate matches the pinned one. Being offline fails the check too. */
export async function SSLPinningCheck() {
  const url = `${g.VirtualDirectory}${clsConstants.AUTHENTICATION}healthcheck`
  const check = checkServer(url).then(
    () => true,
    () => false,
  )
  const isGenuine = await atMost(30_000, check)
  if (isGenuine) await applicationStart()
  else root('certificate-issue')
}

/** Sets up the device, subscribes to its events, and opens the first screen. */
export async function applicationStart() {
  preparePhone()
  if (phoneKind === 'ios') g.PlatformMode = 'ios'
  g.applicationType = device.size === 'mobile' ? g.MOBILE : g.TABLET
  listenToPhone()
  listenToSessionExpiry()
  listenToLiveNotices()
  try {
    await initAppOnNetworkAvailable()
  } catch (error) {
    hideSplash()
    throw error
  }
}

/** Optional device settings: failures are ignored and nothing waits for them. */
function preparePhone() {
  const steps = [orientation.lock('portrait'), setTextZoom(1), keepAwake()]
  steps.forEach((step) => step.catch(() => undefined))
}

/** Runs the steps independently, so that a feature missing on one phone does not break the others. */
function listenToPhone() {
  const steps = [
    registerTopicChangeHandler,
    backButtonEvent,
    setKeyboardListner,
    setIPAddress,
    setGeolocation,
    setUpDeepLinks,
    resumePendingLogouts,
  ]
  for (const step of steps)
    void Promise.resolve()
      .then(step)
      .catch(() => undefined)
}

async function initAppOnNetworkAvailable() {
  if (await checkNetwork()) await openStart()
  else openNetworkError()
}
