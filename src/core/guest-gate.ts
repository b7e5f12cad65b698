import { watch } from 'vue'
import { BrowserService, SdkCommunicationService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { current, depth, go, root } from '@/ui/stack'

/** For what needs an account: true when the person has none, and has been told what to do about it. */
export function checkGuestMode() {
  if (!g.User.isGuestUser) return false
  if (g.isSdkMode) askHost()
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

/** The host app takes the person through his registration. */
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

/** Who registers elsewhere stays a guest here, and his lists go by his id. */
function register() {
  if (settings.registerLink) {
    return BrowserService.openBrowser('User Registration', settings.registerLink, 1)
  }
  putIdAside()
  go(clsConstants.C_S_PAGE_ROUTE_REGISTER)
}

/** The registration must not take his id for a client's. Should he turn back, he needs it again. */
function putIdAside() {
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
