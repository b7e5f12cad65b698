/*
 * Feeds raw messages to the parser and checks the records that come back: logon, order
 * acknowledgements, position conversions, alerts, indices, market lists and news. The messages are
 * written out with "|" between fields, "=" after a tag and, inside a row, "$" between its parts.
 * Expected texts are compared with their exact spaces, so a change in how parts are joined shows
 * up here.
 */
import { afterEach, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsParser } from '.'
import { wantedNews } from './news'

// The lists are shared by the whole module, so what the news test sets would otherwise reach later
// tests.
afterEach(() => Object.assign(wantedNews, { vendorCodes: [], categories: [] }))

test('a logon is accepted only with an authentication code', () => {
  // The notice takes its wording from this message table, so the entry must exist before the
  // parser is called.
  g.dMsgMaster.Add('KXQT98', 'connected')
  expect(clsParser.processLogonResponse('66=x|64=103|76=1', 'Broadcast')).toMatchObject({
    MsgData: ' Broadcast connected',
    MsgCategory: 'ACK',
    OrderSide: 'LOGIN',
  })
  // Field 76 is missing, so the notice stays as created, with an empty category.
  expect(clsParser.processLogonResponse('66=x|64=103', 'Broadcast')?.MsgCategory).toBe('')
})

// The third case has no time, which leaves two spaces after "Ack"; the fourth has no order number,
// so the words "Ref no" go with it.
test.each([
  ['66=2025-06-27 101530|120=1|126=812', 'New Order Ack 10:15:30 Ref no 812 GATEWAY XMITTED'],
  [
    '66=2025-06-27 101530|120=2|126=812|124=No funds',
    'Modify Order Ack 10:15:30 Ref no 812 Gateway Error:No funds',
  ],
  ['120=3|126=812', 'Cancel Order Ack  Ref no 812 GATEWAY XMITTED'],
  ['66=2025-06-27 101530|120=1', 'New Order Ack 10:15:30 GATEWAY XMITTED'],
])('acknowledgement %s', (fields, text) => {
  expect(clsParser.processOrderAck(`64=302|${fields}`)?.MsgData).toBe(text)
})

/**
 * Builds a conversion message from the status and the scrip's fields. The quantity 50 and the
 * product "D" are the same in all cases, so differing texts come from the arguments.
 */
const position = (status: string, rest: string, code = 310) =>
  clsParser.processPosConvResp(`63=VQ3.0|64=${code}|66=2025-06-27 101530|122=${status}|130=50|131=D|${rest}`)
    .MsgData

test('position conversions', () => {
  // Field 5 is empty on purpose: the expected texts keep the gaps of parts that are not there.
  const share = '1=1|2=2885|3=RELIANCE|4=EQ|5='
  expect(position('3', share)).toBe(
    ' Position Converted: NSE EQUITIES RELIANCE EQ    Quantity = 50 converted to  DELIVERY',
  )
  // The same status under code 309 ends without the name of a product.
  expect(position('3', share, 309)).toMatch(/ converted to $/)
  // The strike price 835000000 with locator 10000000 is 83.5, expected with four decimals; the
  // expiry date is expected in capitals.
  expect(position('22', '1=13|2=9|3=USDINR|4=XX|5=OPTCUR|6=26jun2025|7=835000000|8=CE|9=10000000')).toBe(
    ' Position Converted: NSECDS OPTCUR USDINR  26JUN2025 83.5000 CE Lot = 50 converted to  CARRYFORWARD',
  )
  expect(position('7', `${share}|124=No margin`)).toBe(
    ' Position Conversion Rejected for NSE EQUITIES RELIANCE EQ    2885 No margin',
  )
  // Status 7 without an error text gives no message at all.
  expect(position('7', share)).toBe('')
  expect(position('1', share)).toBe(' Position Conversion: OMS XMITTED')
})

test('a price alert keeps the "=" of its text and gets its delimiters back', () => {
  // The subject is in mixed case, as it is compared in capitals. The ">@^" must become ">=" before
  // the text is split at "@".
  const alert = clsParser.processAlerts(
    '66=2025-06-27 101530|64=233|110=KorvelAlert|124=RELIANCE at 2950@2@LTP >@^ 2950 /~^ day=1',
  )
  expect(alert).toMatchObject({
    MsgData: 'RELIANCE at 2950',
    AlertMode: 2,
    AlertTriggerCondition: 'LTP >= 2950 | day=1',
    MsgTime: '10:15:30',
    MsgCategory: 'ALERT',
    SubMsgCategory: 'SCRIPALERT',
  })
})

test("a broker's message has a text with and one without markup", () => {
  expect(clsParser.processAlerts('66=x|64=233|110=Margin|124=Add funds /~^ today')).toMatchObject({
    MsgData: 'Subject: Margin\r\nMessage: Add funds | today',
    AlertMsgData: 'Subject: Margin<br/>Message: Add funds | today',
    MsgCategory: 'ALERTBKR',
  })
  // Field 111 holds the alert error code, so the notice comes back blank although it has a subject
  // and a text.
  expect(clsParser.processAlerts('66=x|64=233|110=Margin|124=Add funds|111=999').MsgData).toBe('')
})

test.each([
  ['26017', '0.0955'],
  ['26000', '9.55'],
])('index %s', (token, value) => {
  // No opening value is sent, hence the expected OpenIndex of 0; 955 against a closing of 956
  // gives the trend "-".
  const index = clsParser.processIndexInfoResponse(
    `66=2025-06-27 101530|64=222|80=1|2=${token}|82=955|83=956`,
  )
  expect(index).toMatchObject({ IndexValue: value, Trend: '-', OpenIndex: 0, LUT: '2025-06-27 101530' })
  expect(index?.Scrip?.toString()).toBe(`1-1-${token}`)
})

test('gainers and most active', () => {
  const row = '2=2885$3=RELIANCE$4=EQ$9=10000$12=294505$29=293000$35=-$34=1.256$18=5000$17=77'
  // Two records are announced, but the second field has no token, so one row is expected.
  const gainers = clsParser.processTopGainerResponse(`66=x|64=227|1=1|86=1|89=2|${row}|3=none`)
  expect(gainers.ResponseType).toBe(c.C_S_LOSERS)
  expect(gainers.TopGainerData).toHaveLength(1)
  expect(gainers.TopGainerData[0]).toMatchObject({
    PercentChanged: '- 1.26',
    ScripDetail: { symbol: 'RELIANCE' },
  })
  const active = clsParser.processMostActiveResponse(`66=x|64=230|1=1|86=1|85=2|89=1|${row}`)
  expect(active).toMatchObject({ Mode: 2, MostActiveData: [{ Value: '5000.00', Volume: '77.00' }] })
  // Segment 1 is not among those whose own locator counts in this list.
  expect(active.MostActiveData[0]?.ScripDetail.DecimalLocator).toBe('100')
})

test('news pass only by vendor and category', () => {
  // A function, so that the same message is parsed again after the lists have changed.
  const news = () =>
    clsParser.processNewsResponse('66=x|64=232|100=5|102=Y|103=A,B|105=Results=good|107=V1,V2')
  expect(news()).toBeUndefined()
  Object.assign(wantedNews, { vendorCodes: ['V2'], categories: ['B'] })
  expect(news()).toMatchObject({ NewsId: '5', Headline: 'Results=good', Categories: ['A', 'B'] })
})
