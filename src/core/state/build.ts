/**
 * What is fixed when the app is built. Each value comes from the build's environment (VITE_ZOLT_…); without one
 * the app talks to the practice broker on the page's own address.
 */
const env: Record<string, string | undefined> = import.meta.env ?? {}
const value = (name: string, otherwise: string) => env[`VITE_ZOLT_${name}`] ?? otherwise
const isOn = (name: string) => value(name, '') === 'true'

const pageOrigin = typeof location === 'undefined' ? 'http://localhost' : location.origin

export const build = {
  /** The gateway's address, without a slash at the end. */
  server: value('SERVER', `${pageOrigin}/gateway`),
  /** ":8443" when the gateway's address leaves it out, else "". */
  port: value('PORT', ''),
  tenant: value('TENANT', '1'),
  subTenant: value('SUB_TENANT', ''),
  apiKey: value('API_KEY', 'practice'),
  apiVersion: value('API_VERSION', 'v1'),
  version: value('VERSION', '2.0.0'),
  date: value('DATE', ''),
  environment: value('ENVIRONMENT', 'PROD'),
  sslPinning: isOn('SSL_PINNING'),
  /** Embedded in a host app. */
  sdk: isOn('SDK'),
  /** The user id of a person without a session. */
  freeStreamUser: value('FREE_STREAM_USER', 'GUEST'),
}
