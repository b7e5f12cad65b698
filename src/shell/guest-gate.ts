import { BrowserService, SdkCommunicationService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { go, root } from '@/ui/stack'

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
  g.User.userId = ''
  go(clsConstants.C_S_PAGE_ROUTE_REGISTER)
}
