// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { MessageService } from '@/services/messages'
import { pushedMessage } from '@/services/records/messages'
import { MessageLists } from './message-lists'
import { fullPush, plainPush } from './message-rows'
import { exchangeTimeText, orderTimeText, sentText, sentTimeText } from './message-times'

const pushes = vi.spyOn(MessageService, 'getFCMNotification')
const broker = vi.spyOn(MessageService, 'brokerMessages')
vi.spyOn(console, 'error').mockImplementation(() => {})

/** Sixty messages, one a day. */
const all = Array.from({ length: 60 }, (_, at) => ({
  MsgSrNo: 60 - at,
  SendMsgTime: `2025-06-${String(28 - (at % 28)).padStart(2, '0')} 09:00:00`,
  Subject: 'Rates',
  Message: `<b>${at}</b>`,
  MsgType: '',
}))
const pushed = (at: number) =>
  pushedMessage({
    MessageSendDateTime: '2025-06-28 08:00:00',
    MessageTitle: `Offer ${at}`,
    sMessage: '\\u20b9 5',
  })

beforeEach(() => {
  g.User = Object.assign(new clsUser(), { exchangesList: ['NSE_EQ', 'unknown', 'BSE_EQ'] })
  pushes.mockResolvedValue({ status: 1, result: Array.from({ length: 25 }, (_, at) => pushed(at)) })
  broker.mockImplementation(async (page) => ({
    status: true,
    metaData: { totalRecords: 60 },
    result: all.slice((page - 1) * 25, page * 25),
  }))
})

test('the last of the broker messages comes, however many push messages stand before them', async () => {
  const { lists } = new MessageLists({ pushRow: plainPush })
  const list = lists.BROKERMESSAGE
  await list.load()
  while (list.hasMore) await list.more()
  expect(list.rows).toHaveLength(85)
  expect(list.rows.at(-1)!.text).toBe('<b>59</b>')
  expect(list.rows[0]).toMatchObject({ subject: 'Offer 0', text: '₹ 5', time: '8:00 AM' })
})

test.each([
  [
    'refused',
    () => pushes.mockResolvedValue({ status: 1 }),
    () => broker.mockResolvedValue({ status: false }),
  ],
  ['lost', () => pushes.mockRejectedValue(new Error('offline')), () => undefined],
])('a %s list is not an empty one', async (_, first, second) => {
  first()
  second()
  const { lists } = new MessageLists({ pushRow: fullPush })
  await lists.BROKERMESSAGE.load()
  expect([lists.BROKERMESSAGE.failed, lists.BROKERMESSAGE.isEmpty]).toEqual(['first', false])
})

test("another exchange's messages replace the list, also when the old reply is late", async () => {
  const answers: Record<string, () => void> = {}
  vi.spyOn(MessageService, 'exchangeMessages').mockImplementation(async (name) => {
    await new Promise<void>((resolve) => (answers[name] = resolve))
    return { status: true, result: [{ SegmentId: 1, Messages: name, Time: '09:00:00' }] }
  })
  const messages = new MessageLists({ pushRow: fullPush })
  void messages.open('EXCHANGEMESSAGE')
  const changed = messages.setValue(messages.exchangeAllowedArry[1]!.value)
  answers.BSE_EQ!()
  await vi.waitFor(() => expect(messages.lists.EXCHANGEMESSAGE.rows).toHaveLength(1))
  answers.NSE_EQ!()
  answers.BSE_EQ!()
  await changed
  expect(messages.lists.EXCHANGEMESSAGE.rows.map(({ text }) => text)).toEqual(['BSE_EQ'])
})

test('times are written on a twelve-hour clock', () => {
  expect(sentText('2024-05-07 09:05:00')).toBe("07 May' 24 9:05 AM")
  expect(sentTimeText('2024-05-07 14:07:00')).toBe('2:07 PM')
  expect(orderTimeText('27/Jun/2025', '00:30:05')).toBe("27 Jun' 2025 12:30:05 AM")
  expect(orderTimeText('27/Jun/2025', '7:05')).toBe("27 Jun' 2025 7:05")
  expect(exchangeTimeText('14:05:33', new Date(2024, 4, 7, 14, 6))).toBe("7 May' 24 2:05 PM")
  expect(exchangeTimeText('23:55:00', new Date(2024, 4, 7, 0, 10))).toBe("6 May' 24 11:55 PM")
})
