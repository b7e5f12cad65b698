import { CommonMethods } from '@/core/common'
import type { BrokerMessage, ExchangeMessage, OrderMessageRow, PushedMessage } from '@/services/records'
import { exchangeTimeText, orderTimeText, sentText, sentTimeText } from './message-times'

/** A message as the lists show it. Its texts are plain: markup in them is shown as it was typed. */
export interface MessageRow {
  id: string
  /** What stands before the text: a title, an order's number. */
  subject: string
  text: string
  time: string
  /** For sorting; "2025-06-27 09:15:03". */
  sentAt: string
  isPush?: boolean
  exchange?: string
  picture?: string
  link?: string
}

// A message has no reliable number, so everything that it says identifies it.

export const orderMessage = ({ date, time, cliOrdNo, msg }: OrderMessageRow): MessageRow => ({
  id: [cliOrdNo, date, time, msg].join('|'),
  subject: String(cliOrdNo),
  text: msg,
  time: orderTimeText(date, time),
  sentAt: '',
})

export const brokerMessage = (row: BrokerMessage): MessageRow => ({
  id: [row.MsgSrNo, row.SendMsgTime, row.Subject, row.Message].join('|'),
  subject: row.Subject,
  text: row.Message,
  time: sentText(row.SendMsgTime),
  sentAt: row.SendMsgTime,
})

export const exchangeMessage =
  (exchange: string) =>
  ({ SegmentId, Messages, Time }: ExchangeMessage): MessageRow => ({
    id: [SegmentId, Time, Messages].join('|'),
    subject: '',
    text: Messages,
    time: exchangeTimeText(Time),
    sentAt: '',
    exchange,
  })

const pushIdOf = (row: PushedMessage) =>
  ['push', row.MessageSendDateTime, row.MessageTitle, row.sMessage].join('|')

/** As the messages screen shows it: with the time alone. The server escapes "₹", which would spoil an amount. */
export const plainPush = (row: PushedMessage): MessageRow => ({
  id: pushIdOf(row),
  subject: CommonMethods.unicodeToChar(row.MessageTitle),
  text: CommonMethods.unicodeToChar(row.sMessage),
  time: sentTimeText(row.MessageSendDateTime),
  sentAt: row.MessageSendDateTime,
  isPush: true,
})

/** As the notification hub shows it: with its day, picture and link. */
export const fullPush = (row: PushedMessage): MessageRow => ({
  ...plainPush(row),
  time: sentText(row.MessageSendDateTime),
  picture: row.sImageURL,
  link: row.sURL,
})
