import { settings } from '@/core/settings'

/** "98XXXXXX10" */
export const maskedNumber = (mobile: string, mask = 'XXXXXX') =>
  mobile && `${mobile.slice(0, 2)}${mask}${mobile.slice(8)}`

/** "as*****ha@practice.example". An address that the gateway has masked already is left as it is. */
export function maskedAddress(email: string) {
  const [name = '', domain] = email.split('@')
  return email.includes('*') || !domain ? email : `${name.slice(0, 2)}*****${name.slice(-2)}@${domain}`
}

/** Returns "OTP sent to …" with the destinations that the broker has configured, or "" when none of them is known. */
export function setTextDescription(mobileNo = '', email = '', mask?: string) {
  const [mobile, address] = [maskedNumber(mobileNo, mask), maskedAddress(email)]
  const places = { 0: [mobile, address], 1: [mobile], 2: [address] }[settings.otpDestination ?? 1] ?? []
  const known = places.filter(Boolean).join(' and ')
  return known && `OTP sent to ${known}`
}
