// Login, logout and the requests of the login screens. What only a session needs is loaded at the first login.

export { login } from './login'
export { logout } from './logout'
export { checkUserList } from './saved/saved-users'
export {
  getChangeMPINResponse as changeMPIN,
  getUserDetailsResponse as getUserInfo,
  getOtpResponse as OtpGenerate,
} from '@/services/authentication/rest-api-service'
