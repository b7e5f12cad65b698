import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { clsParser } from '.'

beforeEach(() => {
  g.dConfigMaster.Clear()
  Object.assign(g, { ComId: '007', DefaultSITemplate: 'BASE' })
  Object.assign(g.User, {
    userId: 'ZOLT01',
    OCToken: 'feed-1',
    sessionId: 'bearer-1',
    groupId: ' RETAIL ',
    SITemplateId: 'TOLV',
    isGuestUser: false,
    clientOrderNumber: 0,
  })
})

const scrips = [new clsScripKey(1, '22'), new clsScripKey(3, '812')]

test('a touchline request names each scrip by segment and token, in order', () => {
  expect(clsParser.createTouchLineRequest(c.ADD, scrips, true)).toBe(
    '64=201|68=feed-1|70=007|1=1$2=22|1=3$2=812|77=1|200=1|71=TOLV',
  )
  expect(clsParser.createTouchLineRequest(c.REMOVE, scrips, false)).toBe(
    '64=201|68=feed-1|70=007|1=1$2=22|1=3$2=812|44=1|77=2|200=1|71=TOLV',
  )
  g.User.isGuestUser = true
  expect(clsParser.createTouchLineRequest(c.ADD, scrips, true)).toBe(scrips)
})

test('the login carries the session token only where the broker wants it', () => {
  const start = '64=101|67=ZOLT01|68=feed-1|69=RETAIL|72=1|73=MOB|70=007|'
  expect(clsParser.createLoginRequest(c.C_S_CHANNEL_BROADCAST)).toBe(`${start}75=|`)
  g.dConfigMaster.Add('APP_BCAST_TOKEN_ENABLE', 'ON')
  expect(clsParser.createLoginRequest(c.C_S_CHANNEL_BROADCAST)).toBe(`${start}74=TOKEN|75=bearer-1|`)
})

test('smaller requests', () => {
  const list = { SegmentId: 1, MarketType: 1, Series: 'EQ', MinValue: 0, MaxValue: 9, NoOfRecords: 5 }
  expect([
    clsParser.createAppSuspendRequest(),
    clsParser.createAppResumeRequest(),
    clsParser.createMarketStatusRequest(),
    clsParser.createKeepAliveRequest(),
    clsParser.createIndexSubscriptionRequest({ Data: '1=1$2=26000' }),
    clsParser.createTopGainerRequest({ ...list, BroadcastReqType: 1 }),
    clsParser.createMostActiveRequest({ ...list, BroadcastReqType: 2 }),
  ]).toEqual([
    '64=108|70=007|77=1',
    '64=108|70=007|77=2',
    '64=109|68=feed-1|71=TOLV',
    '64=107|68=feed-1',
    '64=221|71=BASE|1=1$2=26000|71=TOLV',
    '64=226|68=feed-1|85=1|1=1|86=1|4=EQ|87=0|88=9|89=5|71=TOLV',
    '64=229|68=feed-1|85=2|87=0|88=9|1=1|86=1|4=EQ|89=5|71=TOLV',
  ])
  expect(clsParser.createAppHeartBeatRequest()).toMatch(/^64=105\|67=ZOLT01\|140=7_ZOLT01[0-9a-f]{6}$/)
})

test.each([
  [85, 87],
  [97, 100],
  [98, 101],
  [996, 1000],
])('a message of %i characters without its length says %i', (rest, length) => {
  const text = clsParser.calculateMessageLength('x'.repeat(rest) + clsParser.maskMsgLength)
  expect(text).toBe('x'.repeat(rest) + length)
  expect(text).toHaveLength(length)
})

test('a position conversion says its true length and takes the next order number', () => {
  vi.useFakeTimers({ now: new Date(2025, 5, 27, 9, 15, 3) })
  const wanted = {
    MktSegID: 1,
    Token: '2885',
    Symbol: ' RELIANCE ',
    Series: 'EQ',
    BuySell: 1,
    Quantity: 10,
    ProductType: 'D',
    SourceProductType: 'B',
    LegIndicator: 1,
    BOGatewayOrderNo: 88,
  }
  const first = clsParser.createPositionConvRequest(wanted)
  expect(first).toMatch(
    /^63=VQ3\.0\|64=308\|65=\d+\|66=2025-06-27 091503\|68=feed-1\|1=1\|2=2885\|3=RELIANCE\|/,
  )
  expect(first).toContain('|125=1|126=1|')
  expect(first).toContain('|131=D|132=B|11=1|128=88|71=TOLV')
  expect(first).toHaveLength(Number(/65=(\d+)/.exec(first)?.[1]))
  const second = clsParser.createPositionConvRequest({ ...wanted, SourceProductType: 'M' })
  expect(second).toContain('|125=2|126=2|')
  expect(second).toContain('|131=D|132=M|71=TOLV')
  vi.useRealTimers()
})
