import { twoDigits } from '@/core/common/names'

const minute = 60_000
/** India is five and a half hours ahead, all year. */
const indianOffset = 330 * minute

/** The cut-off is India's wall clock written as UTC, so it is read in UTC, and compared with India's time. */
export function cutOffMessage(cutOff: string) {
  const at = new Date(cutOff)
  if (Number.isNaN(at.getTime())) return ''
  const time = [at.getUTCHours(), at.getUTCMinutes(), at.getUTCSeconds()].map(twoDigits).join(':')
  return `The cut off time is ${time} any order placed after this time will be reported on next business day.`
}

/** Today's cut-off has passed. */
export function validateCutOffTime(cutOff: string) {
  const at = new Date(cutOff)
  const now = new Date(Date.now() + indianOffset)
  return now.getUTCHours() * 60 + now.getUTCMinutes() >= at.getUTCHours() * 60 + at.getUTCMinutes()
}
