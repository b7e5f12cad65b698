import { CommonMethods } from '@/core/common'
import { indianNow } from '@/platform/indian-time'

const { getAlphaMonth } = CommonMethods

/** "13:30:05" → "1:30:05 PM". Any other text comes back as it is. */
function twelveHours(time: string) {
  const [, hour, rest] = /^([01]\d|2[0-3])(:[0-5]\d(?::[0-5]\d)?)$/.exec(time) ?? []
  return hour === undefined ? time : `${Number(hour) % 12 || 12}${rest!} ${Number(hour) < 12 ? 'AM' : 'PM'}`
}

/** "2025-06-27 13:30:05" → "27 Jun' 25 1:30 PM" */
export function sentText(moment: string) {
  const [, year, month, day, time] = /^\d\d(\d\d)-(\d\d)-(\d\d)[ T](\d\d:\d\d)/.exec(moment) ?? []
  return time ? `${day!} ${getAlphaMonth(Number(month) - 1)}' ${year!} ${twelveHours(time)}` : moment
}

/** "2025-06-27 13:30:05" → "1:30 PM" */
export const sentTimeText = (moment: string) => twelveHours(/[ T](\d\d:\d\d)/.exec(moment)?.[1] ?? moment)

/** "27/Jun/2025" and "13:30:05" → "27 Jun' 2025 1:30:05 PM" */
export function orderTimeText(date: string, time: string) {
  const [day, month, year] = date.split('/')
  return year ? `${day!} ${month!}' ${year} ${twelveHours(time)}` : `${date} ${twelveHours(time)}`
}

const halfADay = 43_200_000

/** An exchange names only the time of its latest messages: "23:55:10", read at ten past midnight, is yesterday's. */
export function exchangeTimeText(time: string, now = indianNow()) {
  const [hour = '', minute = ''] = time.split(':')
  const day = new Date(now)
  day.setHours(Number(hour), Number(minute), 0, 0)
  if (day.getTime() - now.getTime() > halfADay) day.setDate(day.getDate() - 1)
  const shown = Number.isNaN(day.getTime()) ? now : day
  const year = String(shown.getFullYear()).slice(-2)
  return `${shown.getDate()} ${getAlphaMonth(shown.getMonth())}' ${year} ${twelveHours(`${hour}:${minute}`)}`
}
