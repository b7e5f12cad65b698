export * as AuthenticationService from './authentication-service'
export {
  forgetUser,
  hasQuickLogin,
  isFromEarlierDay,
  lastLoginOf,
  loginRouteOf,
  savedUser,
  savedUsers,
  saveUser,
  sessionTokenOf,
} from './saved-users'
export type {
  GuestUserRecord,
  LandingPagePreference,
  LoginData,
  LoginRecord,
  LoginResponse,
  SavedUserRecord,
} from './records'
export { pictureOf } from './profile-picture'
export { readRecord } from './stored-record'
export { anonymousUser } from './free-stream'
