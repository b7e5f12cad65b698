import { indianNow } from '@/platform/indian-time'
import { twoDigits } from '@/core/common/names'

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
  const now = indianNow()
  return now.getHours() * 60 + now.getMinutes() >= at.getUTCHours() * 60 + at.getUTCMinutes()
}
