import { watch } from 'vue'
import { BrowserService, SdkCommunicationService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { current, depth, go, root } from '@/ui/stack'

/** What a guest is shown: `login` offers to log in or register, `order` is a plain "Order Error!" alert. */
export type GuestPrompt = 'login' | 'order'

/** Guards a feature that needs an account. Returns true for a guest, after prompting them; the caller then stops. */
export function checkGuestMode(prompt: GuestPrompt = 'login') {
  if (!g.User.isGuestUser) return false
  if (prompt === 'order') void AlertService.showAlert('Register now to access this feature!', 'Order Error!')
  else if (g.isSdkMode) askHost()
  else {
    void AlertService.showAlertForGuestUser(
      'Sorry',
      'Register or Login to access this feature.',
      ['Login', 'Register', 'Skip'],
      (choice) => (choice === 'Login' ? signIn() : register()),
    )
  }
  return true
}

/** Inside a host app, the host runs the registration. */
function askHost() {
  try {
    SdkCommunicationService.kycRequired({ ucc: g.User.userId })
  } catch (error) {
    console.error('Error in SDK Mode ', error)
  }
}

function signIn() {
  g.User.userId = ''
  root(clsConstants.C_S_PAGE_ROUTE_SIGNIN)
}

/** A guest who registers on the broker's website keeps the guest id, because their watchlists are stored under it. */
function register() {
  if (settings.registerLink) {
    return BrowserService.openBrowser('User Registration', settings.registerLink, 1)
  }
  hideGuestId()
  go(clsConstants.C_S_PAGE_ROUTE_REGISTER)
}

/** Clears the guest id, which the registration screen would take for a client's, and restores it if the user goes back. */
function hideGuestId() {
  const [guest, { userId }, from, below] = [g.User, g.User, current.value, depth.value]
  guest.userId = ''
  const stop = watch(
    current,
    (screen) => {
      if (screen === from) guest.userId = userId
      if (depth.value <= below) stop()
    },
    { flush: 'sync' },
  )
}
