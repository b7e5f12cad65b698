import { asking } from '@/core/http'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { callsOf, path, query, type ApiResponse } from '../gateway'
import type { BrokerMessage, ExchangeMessage, OrderMessageRow, PushedMessage } from '../records'

const { get, post } = callsOf('MessageService', () => g.Nontransactional + g.LocalComId)

type Rows<Row> = ApiResponse & { result?: Row[] }
/** `totalRecords` counts the rows of all pages. */
export type MessagePage<Row> = Rows<Row> & { metaData?: { totalRecords?: Numeric } }

/** Never from the cache: a user who pulls the list down wants to see what is new. */
const page = <Row>(method: string, address: string, parameters: Record<string, Numeric>) =>
  get(method, asking(address + query(parameters))) as Promise<MessagePage<Row>>

/** The latest push messages that were sent to the user. `status` 1 is success. */
export const getFCMNotification = (recordCount: Numeric): Promise<Rows<PushedMessage>> =>
  post('getFCMNotification', 'v1/getFCMNotification', {
    userId: g.User.userId,
    groupId: g.User.groupId,
    userType: 'R',
    deviceType: g.PlatformMode === 'android' ? 'android' : 'ios',
    siTemplate: g.User.SITemplateId,
    recordCount,
  })

export const brokerMessages = (pageNo: number, pageSize: Numeric) =>
  page<BrokerMessage>('brokerMessages', path`${g.versionId}/brokerMessages`, { pageNo, pageSize })

export const orderMessages = (pageNo: number, pageSize: Numeric) =>
  page<OrderMessageRow>('orderMessages', path`${g.versionId}/orderMessages`, { pageNo, pageSize })

/** What an exchange has told its members in the last hours. `exchange` is its API name. */
export const exchangeMessages = (exchange: string, noofhrs: number, pageNo: number, pageSize: Numeric) =>
  page<ExchangeMessage>('exchangeMessages', path`${g.versionId}/exchangeMessages/${exchange}`, {
    noofhrs,
    pageNo,
    pageSize,
  })
