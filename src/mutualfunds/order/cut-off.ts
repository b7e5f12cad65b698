import { twoDigits } from '@/core/common/names'
import { indianNow } from '@/platform/indian-time'

/**
 * The cut-off is India's wall clock written as UTC, so it is read in UTC, and compared with India's time. A gateway may
 * also send the time alone: "15:00:00".
 */
const momentOf = (cutOff: string) =>
  new Date(/^\d\d:\d\d/.test(cutOff) ? `1970-01-01T${cutOff.slice(0, 8)}Z` : cutOff)

export function cutOffMessage(cutOff: string) {
  const at = momentOf(cutOff)
  if (Number.isNaN(at.getTime())) return ''
  const time = [at.getUTCHours(), at.getUTCMinutes(), at.getUTCSeconds()].map(twoDigits).join(':')
  return `The cut off time is ${time} any order placed after this time will be reported on next business day.`
}

/** Today's cut-off has passed. */
export function validateCutOffTime(cutOff: string) {
  const at = momentOf(cutOff)
  const now = indianNow()
  return now.getHours() * 60 + now.getMinutes() >= at.getUTCHours() * 60 + at.getUTCMinutes()
}
