import { settings } from '@/core/settings'
import { registration } from './registration'

/** "98XXXXXX10"; a number that comes masked stays as it is. */
const maskedNumber = (mobile: string) => mobile && `${mobile.slice(0, 2)}XXXXXX${mobile.slice(8)}`

/** "as*****ha@practice.example" */
function maskedAddress(email: string) {
  const [name = '', domain] = email.split('@')
  return email.includes('*') || !domain ? email : `${name.slice(0, 2)}*****${name.slice(-2)}@${domain}`
}

/** Says where the one-time password of a login has gone, as far as the gateway has told. */
export function setTextDescription() {
  const { mobile_no = '', email = '' } = registration()
  const [mobile, address] = [maskedNumber(mobile_no), maskedAddress(email)]
  const places = { 0: [mobile, address], 1: [mobile], 2: [address] }[settings.otpDestination ?? 1] ?? []
  const known = places.filter(Boolean).join(' and ')
  return known && `OTP sent to ${known}`
}
