import { stateOf } from '@/account/bids'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { IPOBidRow } from '@/services'

const blocking: string[] = [
  c.C_S_IPO_ORDERSTATUS_CONFIRMED,
  c.C_S_IPO_ORDERSTATUS_PENDING,
  c.C_S_IPO_ORDERSTATUS_MODIFIED,
  c.C_S_IPO_ORDERSTATUS_REVISION_REQUEST,
  c.C_S_IPO_ORDERSTATUS_CANCELLATION_REQUEST,
  c.C_S_IPO_ORDERSTATUS_CANCELLATION_REJECTED,
  c.C_S_IPO_ORDERSTATUS_PI_REJECTED,
  c.C_S_IPO_ORDERSTATUS_PI_MODIFIED,
  c.C_S_IPO_ORDERSTATUS_PI_MODIFICATION_REQ,
  c.C_S_IPO_ORDERSTATUS_ALLOCATED,
]
/** In rupees: what the application holds in the client's bank account. Undefined when it is unknown. */
export function getBlockedAmount(application: IPOBidRow) {
  const { bidStatusName, amountToPay } = application
  if (bidStatusName && !blocking.includes(stateOf(application))) return 0
  return bidStatusName && amountToPay !== undefined ? amountToPay / 100 : undefined
}

/** "05-01-2024 10:30:00" → "05 JAN '24" */
export function convertDate(text: string) {
  const [day, month, year] = text.split(' ')[0]!.split('-')
  if (!day || !month || !year) return ''
  return `${day} ${CommonMethods.getAlphaMonth(Number(month) - 1).toUpperCase()} '${year.slice(-2)}`
}

/** "05-01-2024 10:30:00" → "05 JAN '24, 10:30" */
export function convertDateFormat(text: string) {
  const [day, time] = [convertDate(text), text.split(' ')[1]]
  return time ? `${day}, ${time.split(':').slice(0, 2).join(':')}` : day
}
