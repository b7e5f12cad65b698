export * as AuthenticationService from './authentication-service'
export {
  forgetUser,
  lastLoginOf,
  loginRouteOf,
  savedUser,
  savedUsers,
  saveUser,
  sessionTokenOf,
} from './saved/saved-users'
export type { LandingPagePreference, LoginData, LoginRecord, LoginResponse, SavedUserRecord } from './records'
export { pictureOf } from './saved/profile-picture'
export { readRecord } from './saved/stored-record'
