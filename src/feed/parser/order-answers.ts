/*
 * Words the answers to orders as notices. An acknowledgement is put together from fixed phrases
 * around the time, order number and outcome; an order, trade or stop-loss message is a list of
 * parts of which the empty ones are left out. Both look their wording up in tables, and they part
 * over an unknown key: an acknowledgement still returns a notice, only without text, while an
 * unknown kind of message returns nothing.
 */
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { clsOnlineMessage } from '../records'
import { messageTime } from './message-time'
import { operation } from './operation'

const acknowledged: Record<string, string> = {
  [c.C_V_ORDER_REQUEST_ENTRY]: 'New Order Ack ',
  [c.C_V_ORDER_REQUEST_MODIFY]: 'Modify Order Ack ',
  [c.C_V_ORDER_REQUEST_CANCEL]: 'Cancel Order Ack ',
}

export const processOrderAck = operation('processOrderAck', (message: string) => {
  const fields = clsTradingMethod.LookUp(message)
  const text = (tag: number) => fields.getItem(tag) ?? ''
  const notice = new clsOnlineMessage()
  notice.MsgCode = c.C_V_MSGCODES_ORDER_ACKNOWLEDGEMENT
  notice.MsgCategory = c.C_S_MSGCAT_ACK
  // The 2 cuts the seconds to two digits, so anything sent after them is not displayed.
  notice.MsgTime = messageTime(text(c.C_V_TAG_MSGTIME), 2)

  const opening = acknowledged[text(c.C_V_TAG_ORDREQUEST_TYPE)]
  const orderNo = text(c.C_V_TAG_GATEWAYORDERNO)
  const error = text(c.C_V_TAG_ORDERRORSTRING)
  if (opening) {
    // An empty number makes the whole part empty, so no bare "Ref no" appears.
    const reference = orderNo && ` Ref no ${orderNo}`
    const outcome = error ? ` Gateway Error:${error}` : ` ${c.C_S_ORDERSTATUS_GATEWAYXMITTED_TEXT}`
    // The opening ends with a space and the later parts begin with one, so nothing is added
    // between them: "New Order Ack 10:15:30 Ref no 812 GATEWAY XMITTED".
    notice.MsgData = opening + notice.MsgTime + reference + outcome
  }
  return notice
})

/** What a message of an order is about. */
const kinds: Record<number, string> = { 2: 'Order', 3: 'Trade', 6: 'Stop Loss Triggered' }

/**
 * Both kinds of rejection share one text. A status that isn't listed gives undefined and so drops
 * out of the message.
 */
const statuses: Record<string, string> = {
  [c.C_S_ORDERSTATUS_PENDING]: c.C_S_ORDERSTATUS_PENDING_TEXT,
  [c.C_S_ORDERSTATUS_CANCELLED]: c.C_S_ORDERSTATUS_CANCEL_TEXT,
  [c.C_S_ORDERSTATUS_EXECUTED]: c.C_S_ORDERSTATUS_EXECUTED_TEXT,
  [c.C_S_ORDERSTATUS_OMSREJECT]: c.C_S_ORDERSTATUS_REJECTED_MAIN_TEXT,
  [c.C_S_ORDERSTATUS_GATEWAYREJECT]: c.C_S_ORDERSTATUS_REJECTED_MAIN_TEXT,
  [c.C_S_ORDERSTATUS_FROZEN]: c.C_S_ORDERSTATUS_FROZEN_TEXT,
}

/** An order's answer (kind 2), a trade (3) or the trigger of a stop loss (6). */
export const processOrdResp = operation('processOrdResp', (message: string, kind: number) => {
  const opening = kinds[kind]
  if (!opening) return undefined
  const fields = clsTradingMethod.LookUp(message)
  const text = (tag: number | string) => fields.getItem(tag) ?? ''
  const notice = new clsOnlineMessage()
  notice.MsgCode = text(c.C_S_TAG_MSGCODE)
  notice.MsgCategory = c.C_S_MSGCAT_ACK
  notice.MsgTime = messageTime(text(c.C_V_TAG_MSGTIME))
  // Each label depends on its value, so that an empty field removes both. Filtering before the
  // join also keeps double spaces out.
  notice.MsgData = [
    `${opening}:`,
    clsTradingMethod.getExchangeName(Number(text(c.C_V_TAG_MKTSEGID))),
    text(c.C_V_TAG_SYMBOL),
    text(c.C_V_TAG_SERIES),
    text(c.C_V_TAG_ORIGQTY) && `Quantity = ${text(c.C_V_TAG_ORIGQTY)}`,
    statuses[text(c.C_V_TAG_ORDSTATUS)],
    text(c.C_V_TAG_ORDEXCHORDERNO) && `Exchange order no ${text(c.C_V_TAG_ORDEXCHORDERNO)}`,
    clsTradingMethod.getErrorMsg(text(c.C_V_TAG_ORDERRORSTRING)),
  ]
    .filter(Boolean)
    .join(' ')
  return notice
})
