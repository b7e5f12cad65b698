import type { Numeric } from '@/market/numbers'

/** A push message that was sent to the user; title and text may have characters written as "\u20b9". */
export type PushedMessage = {
  /** "2025-06-27 09:15:03" */
  MessageSendDateTime: string
  MessageTitle: string
  sMessage: string
  sImageURL?: string
  sURL?: string
}

export type BrokerMessage = {
  MsgSrNo: Numeric
  /** "2025-06-27 09:15:03" */
  SendMsgTime: string
  Subject: string
  Message: string
  MsgType: string
}

export type OrderMessageRow = {
  /** "27/Jun/2025" */
  date: string
  /** "09:15:03" */
  time: string
  cliOrdNo: Numeric
  msg: string
  mktSegId: Numeric
}

export type ExchangeMessage = {
  SegmentId: Numeric
  Messages: string
  /** "09:15:03" */
  Time: string
}
