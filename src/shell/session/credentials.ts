/**
 * What the credential screens ask of the authentication service, under the names by which they know it. Each resolves
 * with the reply as it came, also with a refusal that came as a reply; a failed request is logged and rejects.
 */
export {
  getChangeMPINResponse as changeMPIN,
  getChangePasswordResponse as changePassword,
  getfingerprintEnableResponse as fingerprintEnable,
  getForgotMpinResponse as forgotMpinChange,
  getForgotPasswordResponse as forgotPasswordChange,
  getProfileResponse as getUserProfile,
  getUserDetailsResponse as getUserInfo,
  getOtpResponse as OtpGenerate,
  getForgotMpinOtpResponse as resetMpinOtpGenerate,
  getForgotPasswordOtpResponse as resetPasswordOtpGenerate,
  getRegistrationResponse as userRegistration,
  getQRValidateResponse as validateQR,
  verifyDetailsforOTPResponse as verifyCredentialsforOTPRequest,
} from '@/services/authentication/rest-api-service'
