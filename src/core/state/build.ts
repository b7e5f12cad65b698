import { version } from '../../../package.json'

/**
 * Build settings, read from the environment (VITE_ZOLT_…). They are compiled into the app, so all of them are public.
 * Without them the app talks to the practice broker at the page's own address.
 */
const env: Record<string, string | undefined> = import.meta.env
const value = (name: string, otherwise: string) => env[`VITE_ZOLT_${name}`] ?? otherwise
const isOn = (name: string) => value(name, 'false') === 'true'

const page = typeof location === 'undefined' ? 'http://localhost' : location.origin

export const build = {
  /** The gateway's address, without a slash at the end. */
  server: value('SERVER', `${page}/gateway`),
  /** The gateway's port, when the address leaves it out. */
  port: value('PORT', ''),
  tenant: value('TENANT', '1'),
  subTenant: value('SUB_TENANT', ''),
  apiKey: value('API_KEY', import.meta.env.MODE === 'release' ? '' : 'practice-key'),
  /** For encrypted links and values while the broker has sent no key of its own. */
  tripleDesKey: value('TRIPLE_DES_KEY', ''),
  /** The broker's public key, with the elements Modulus and Exponent. */
  rsaPublicKey: value('RSA_PUBLIC_KEY', ''),
  /** The broker's key to the corporate-data server. */
  corporateDataKey: value('CDS_KEY', ''),
  /** The login token used when a host app passes none. Never log it. A release build accepts it only with `sdk`. */
  hostToken: value('SSO_TOKEN', ''),
  /** The mobile number under which the guests of a host app register. */
  hostGuestNumber: value('SDK_GUEST_NUMBER', ''),
  apiVersion: value('API_VERSION', 'v1'),
  version: value('VERSION', version),
  date: value('DATE', ''),
  /** "PROD" or "UAT". */
  environment: value('ENVIRONMENT', 'PROD'),
  /** Shown as examples where a test build asks for its server. */
  sampleTestServer: value('SAMPLE_UAT_SERVER', `${page}/gateway`),
  sampleServer: value('SAMPLE_SERVER', `${page}/gateway`),
  /** Opens the diagnostics screen, which stays closed without one. */
  diagnosticsCode: value('DIAGNOSTICS_CODE', ''),
  /** The server's certificate is checked against the one that came with the app. */
  sslPinning: isOn('SSL_PINNING'),
  /** The app stores' web sites, for links to the app's pages there. */
  playStore: value('PLAY_STORE', 'https://play.google.com'),
  appStore: value('APP_STORE', 'https://apps.apple.com'),
  /** The app runs inside a host app. */
  sdk: isOn('SDK'),
  /** The user id of a person without a session. */
  freeStreamUser: value('FREE_STREAM_USER', 'GUEST'),
}
