/** What a host app hands over when it embeds this app. */
interface HostConfig {
  encrypted_auth_data?: { guest_user?: boolean; token?: string }
}

/** What a host app keeps for this app between two runs. */
interface KeptSession {
  sessionResponce?: unknown
  guestUser?: boolean
  token?: string
}

/**
 * The bridge to a host app that embeds this app. Its other end belongs to the host's build, which puts its own
 * functions here; without one every call does nothing.
 */
export const SdkCommunicationService = {
  /** The current login came from the host app. */
  isSDKLogin: false,
  isSdkMode: true,
  isSDKAPPinitialize: false,
  userConfig: {} as HostConfig,
  persistentData: {} as KeptSession,
  getSessionData: {},
  sessionConfig: {},
  moduleName: {},
  encryptedAuthData: {},

  async loginResult(_status: 'success' | 'fail', _detail: unknown) {},
  async exitZolt(_reason: string, _flag: boolean) {},
  async closeSession() {},
  /** A guest wants something that needs an account. */
  kycRequired(_client: { ucc: string }) {},
  clickEvent(_label: string, _userId: string) {},
}
