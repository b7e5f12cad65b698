/*
 * Turns an alert message into an online notice. The subject decides the way: a price alert has its
 * text taken apart into data, mode and condition, and any other subject is treated as a broker's
 * message. Disguised delimiters are put back before either filling starts. The notice is created
 * before the message is read, so an answer that carries the alert error code leaves it blank
 * instead of giving none.
 */
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { clsOnlineMessage } from '../records'
import { messageTime } from './message-time'
import { reading } from './operation'

/** The subject of the alert engine's messages. */
const priceAlert = 'KORVELALERT'

// Free texts carry the delimiters of fields and values in disguise.
const withFieldDelimiters = (text: string) => text.replaceAll('/~^', c.C_S_FIELD_DELIMITER)
const withAllDelimiters = (text: string) =>
  withFieldDelimiters(text).replaceAll('@^', c.C_S_NAMEVALUE_DELIMITER)

/** The text of a price alert, whose own "=" a look-up by tag would take for the end. */
const wholeText = (message: string) =>
  clsTradingMethod.getErrorMsg(
    message
      .split(c.C_S_FIELD_DELIMITER)
      .findLast((field) => parseInt(field, 10) === c.C_V_TAG_ORDERRORSTRING),
  )

/** A price alert is "text@mode@condition". */
function fillPriceAlert(notice: clsOnlineMessage, text: string) {
  // Relies on the delimiters being restored already: a remaining "@^" would be split here as well.
  // "RELIANCE at 2950@2@LTP >= 2950" gives the data, mode 2 and the condition; a fourth part would
  // be dropped.
  const [data = '', mode = '', condition] = text.split('@')
  notice.MsgData = data
  notice.AlertMode = parseInt(mode, 10) || 0
  notice.AlertTriggerCondition = condition ?? ''
  notice.AlertSubject = text
  notice.MsgCategory = c.C_S_MSGCAT_ALERT
  notice.SubMsgCategory = c.C_S_MSGCAT_SCRIPALERT
}

function fillBrokerMessage(notice: clsOnlineMessage, subject: string, text: string) {
  notice.MsgData = `Subject: ${subject}\r\nMessage: ${text}`
  notice.AlertMsgData = `Subject: ${subject}<br/>Message: ${text}`
  notice.MsgCategory = `${c.C_S_MSGCAT_ALERT}BKR`
}

export const processAlerts = reading(
  'processAlerts',
  () => new clsOnlineMessage(),
  (notice, message) => {
    const fields = clsTradingMethod.LookUp(message)
    const readable = (tag: number | string) => clsTradingMethod.getErrorMsg(fields.getItem(tag))
    if (readable(c.C_S_TAG_ALERTERRORCODE) === String(c.C_V_ALERTERRORCODEVALUE)) return

    const subject = withFieldDelimiters(readable(c.C_S_TAG_ALERT_SUBJECT))
    const isPriceAlert = subject.toUpperCase() === priceAlert
    // A broker's text comes from the look-up, a price alert's from the raw field.
    const text = withAllDelimiters(isPriceAlert ? wholeText(message) : readable(c.C_V_TAG_ORDERRORSTRING))
    notice.MsgCode = fields.getItem(c.C_S_TAG_MSGCODE) ?? ''
    notice.MsgTime = messageTime(fields.getItem(c.C_V_TAG_MSGTIME))
    notice.OrderSide = c.C_S_MSGCAT_ALERT
    if (isPriceAlert) fillPriceAlert(notice, text)
    else fillBrokerMessage(notice, subject, text)
  },
)
