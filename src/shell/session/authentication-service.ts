// Login, session set-up and logout. Code that only a session needs is loaded at the first login.

import type { LoginResponse } from './records'

export { forceLogin, getNewAPIKey, login, loginWithMPIN, processLoginResponse } from './login'
export { navigatetoLandingPage } from '../public/landing-page'
export { logout, processLogoutResponse, sendSSOBackOfficeLogOff } from './logout'
export { notificationSubscription, subscribeNotification } from './push-topics'
export { checkSessionOnAppResume } from './session-check'
export { StartPauseResume } from './pause-resume'
export { checkUserList, maxuserdetails } from './saved-users'
export { verifyFingerPrintAvalOnDevice } from './saved-login'
export * from './credentials'

const setUp = () => import('./session-set-up')
export const setUserDetails = async (reply: LoginResponse) => (await setUp()).setUserDetails(reply)
export const InitiateSocketConnection = async (reply: LoginResponse) =>
  (await setUp()).InitiateSocketConnection(reply)
export const subscribeAlerts = async () => (await import('./alert-hook')).subscribeAlerts()

const loads = () => import('./loads')
export const getHoldingsData = async () => (await loads()).getHoldingsData()
export const getUserProfileData = async () => (await loads()).getUserProfileData()
export const getAllCartDetails = async () => (await loads()).getAllCartDetails()
export const getBalanceInfo = async () => (await loads()).getBalanceInfo()
export const getAddendumAndNotices = async () => (await loads()).getAddendumAndNotices()
export const getEQSIPSettingDetails = async () => (await loads()).getEQSIPSettingDetails()
export const getEQSIPScripMaster = async () => (await loads()).getEQSIPScripMaster()
export const getIntropDetails = async () => (await loads()).getIntropDetails()
