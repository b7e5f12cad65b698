import { asking } from '@/core/http'
import { count, record, rows, type Kind, type Read } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { callsOf, path, query, readResult, unread, type ResultReply } from '../gateway'
import { brokerMessage, exchangeMessage, orderMessageRow, pushedMessage } from '../records/messages'

const { get, post } = callsOf('MessageService', () => g.Nontransactional + g.LocalComId)

/** Counts the rows of all pages. */
const pageCounts = record({ totalRecords: count })
export type MessagePage<Row> = ResultReply<Row[]> & { metaData?: Read<typeof pageCounts> }

/** Never from the cache: a user who pulls the list down wants to see what is new. */
async function page<Row>(
  method: string,
  address: string,
  parameters: Record<string, Numeric>,
  row: Kind<Row>,
): Promise<MessagePage<Row>> {
  const call = get(method, asking(address + query(parameters)), unread)
  const reply: ResultReply<Row[]> & { metaData?: unknown } = await readResult(call, rows(row))
  return { ...reply, metaData: pageCounts(reply?.metaData) }
}

/** The latest push messages that were sent to the user. `status` 1 is success. */
export const getFCMNotification = (recordCount: Numeric) =>
  readResult(
    post(
      'getFCMNotification',
      'v1/getFCMNotification',
      {
        userId: g.User.userId,
        groupId: g.User.groupId,
        userType: 'R',
        deviceType: g.PlatformMode === 'android' ? 'android' : 'ios',
        siTemplate: g.User.SITemplateId,
        recordCount,
      },
      unread,
    ),
    rows(pushedMessage),
  )

export const brokerMessages = (pageNo: number, pageSize: Numeric) =>
  page('brokerMessages', path`${g.versionId}/brokerMessages`, { pageNo, pageSize }, brokerMessage)

export const orderMessages = (pageNo: number, pageSize: Numeric) =>
  page('orderMessages', path`${g.versionId}/orderMessages`, { pageNo, pageSize }, orderMessageRow)

/** What an exchange has told its members in the last hours. `exchange` is its API name. */
export const exchangeMessages = (exchange: string, noofhrs: number, pageNo: number, pageSize: Numeric) =>
  page(
    'exchangeMessages',
    path`${g.versionId}/exchangeMessages/${exchange}`,
    { noofhrs, pageNo, pageSize },
    exchangeMessage,
  )
