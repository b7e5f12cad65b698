import { record, text, token, type Read } from '@/core/kinds'

/** A push message that was sent to the user; title and text may have characters written as "\u20b9". */
export const pushedMessage = record({
  /** "2025-06-27 09:15:03" */
  MessageSendDateTime: text,
  MessageTitle: text,
  sMessage: text,
  sImageURL: text,
  sURL: text,
})
export type PushedMessage = Read<typeof pushedMessage>

export const brokerMessage = record({
  MsgSrNo: token,
  /** "2025-06-27 09:15:03" */
  SendMsgTime: text,
  Subject: text,
  Message: text,
  MsgType: text,
})
export type BrokerMessage = Read<typeof brokerMessage>

export const orderMessageRow = record({
  /** "27/Jun/2025" */
  date: text,
  /** "09:15:03" */
  time: text,
  cliOrdNo: token,
  msg: text,
  mktSegId: token,
})
export type OrderMessageRow = Read<typeof orderMessageRow>

export const exchangeMessage = record({
  SegmentId: token,
  Messages: text,
  /** "09:15:03" */
  Time: text,
})
export type ExchangeMessage = Read<typeof exchangeMessage>
