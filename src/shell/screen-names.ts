// Names of screens that the shell opens and that have no name among the app's constants.

export const forgotMpinScreen = 'forgotmpin'
export const forgotUserIdScreen = 'forgot-userid'
export const linksScreen = 'links'
export const profileScreen = 'profile'
export const needHelpScreen = 'needhelp'
export const branchListScreen = 'branch-list'
/** The notices that must be answered after a login. */
export const noticesScreen = 'addendum-and-notice'
export const apiTesterScreen = 'api-tester'
export const diagnosticsScreen = 'diagnostics'
/** The notification hub. */
export const hubScreen = 'recommendation'
export const scripSearchScreen = 'lookup'
export const orderTicketScreen = 'orderentry'
