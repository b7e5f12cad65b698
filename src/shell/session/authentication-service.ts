// The session: how it begins, what it brings along, and how it ends.

export { forceLogin, getNewAPIKey, login, loginWithMPIN, processLoginResponse } from './login'
export { InitiateSocketConnection, reqId, setUserDetails } from './session-set-up'
export { checkUserList, maxuserdetails } from './saved-users'
export { verifyFingerPrintAvalOnDevice } from './saved-login'
export { getAddendumAndNotices, getBalanceInfo } from './loads'
export {
  getAllCartDetails,
  getEQSIPScripMaster,
  getEQSIPSettingDetails,
  getHoldingsData,
  getIntropDetails,
  getUserProfileData,
} from './loads'
export { navigatetoLandingPage } from './landing-page'
export { subscribeAlerts } from './alert-hook'
export { notificationSubscription, subscribeNotification } from './push-topics'
export { logout, processLogoutResponse, sendSSOBackOfficeLogOff } from './logout'
export { StartPauseResume } from './pause-resume'
export { checkSessionOnAppResume } from './session-check'
export * from './credentials'
