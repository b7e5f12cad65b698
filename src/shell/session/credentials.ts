/**
 * The authentication requests of the credential screens. Each resolves with the reply, even one whose status is not
 * "success". A failed request is logged and rejects.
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
