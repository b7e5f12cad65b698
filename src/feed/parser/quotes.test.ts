import { beforeEach, expect, test } from 'vitest'
import { g } from '@/core/state'
import { snapshotRow } from '@/services/records/snapshots'
import { clsParser } from '.'
import { clsResponseStore } from '../store'
import { binaryTouchline } from '../testing/fake-server'

beforeEach(() => g.dConfigMaster.Clear())

// Each test has a scrip of its own: the feed never forgets one.
const touchline = (fields: string) => clsParser.processMultiTouchLineResponse(`66=x|64=202|1=1|${fields}`)

test('a text touchline', () => {
  const record = touchline(
    '2=100|9=100|12=294505|13=12.7|14=2025-06-27 091502|15=2025-06-27 091503|16=294400|17=981234|19=120|20=294500' +
      '|21=-5|22=294510|23=812500.5|24=790100|25=293000|26=295000|27=292000|28=293000|30=292900|32=15.05|33=0.514' +
      '|36=330000|37=210000|38=2650.10-3239.00|39=2700.10-3100.00|40=55|41=1.5|42=60|43=50|31=293500',
  )
  expect(record).toMatchObject({
    LTP: '2945.05',
    LTQ: 12,
    LTT: '2025-06-27 091502',
    LUT: '2025-06-27 091503',
    ATP: '2944.00',
    Volume: 981234,
    BuyQty: 120,
    BuyPrice: '2945.00',
    SellQty: 0,
    SellPrice: '2945.10',
    TotalBuyQty: 812500.5,
    TotalSellQty: 790100,
    OpenPrice: '2930.00',
    HighPrice: '2950.00',
    LowPrice: '2920.00',
    ClosePrice: '2930.00',
    NetChangeInRs: '15.05',
    PercNetChange: '0.51',
    LifeTimeHigh: '3300.00',
    LifeTimeLow: '2100.00',
    DPR: '2650.10-3239.00',
    TER: '2700.10-3100.00',
    OpenInt: '55',
    PercOpenInt: '1.5',
    HighOpenInt: '60',
    LowOpenInt: '50',
    IndicativeClosePrice: '2935.00',
    PriceFormat: 2,
    DecimalLocator: 100,
  })
  expect(record?.Scrip?.toString()).toBe('1-1-100')
  expect(clsResponseStore.getTouchLineResponseObject('1-1-100')).toBe(record)
})

test('what a later touchline leaves out stays, but for the indicative close', () => {
  touchline('2=101|12=1000|28=900|25=950|26=1010|27=940|31=990')
  const record = touchline('2=101|12=1005|28=900|31=0')
  expect(record).toMatchObject({ LTP: '10.05', OpenPrice: '9.50', HighPrice: '10.10', LowPrice: '9.40' })
  expect(record?.IndicativeClosePrice).toBe('9.90')
  expect(touchline('2=101|12=1005|28=900')?.IndicativeClosePrice).toBe(0)
})

test('a price or quantity that is missing is no "NaN" on a screen; the close stands for the last price', () => {
  const record = touchline('2=102|28=900')
  expect(record).toMatchObject({ LTP: '9.00', BuyPrice: '', BuyQty: 0, Volume: 0, PercNetChange: '' })
  expect(JSON.stringify(record)).not.toMatch(/NaN|null/)
  expect([clsParser.priceFormatter('x', 100, 2), clsParser.qtyFormatter('x', 0)]).toEqual(['NaN', NaN])
})

test.each([
  [830002500, 10000000, 4, '83.0003'],
  [-830002500, 10000000, 4, '-83.0003'],
  [830002499, 10000000, 4, '83.0002'],
  [1005, 1000, 2, '1.01'],
  [-4, 1000, 2, '0.00'],
  [-250, 100, 4, '-2.5000'],
])('the price %i with locator %i and %i decimals is %s', (value, locator, decimals, text) => {
  expect(clsParser.priceFormatter(value, locator, decimals)).toBe(text)
})

test('currencies have four decimals, and their "0.0000" is not replaced by the close', () => {
  const record = clsParser.processMultiTouchLineResponse(
    '66=x|64=202|1=13|2=103|9=10000000|12=0|28=834525000',
  )
  expect(record).toMatchObject({ LTP: '0.0000', ClosePrice: '83.4525', PriceFormat: 4 })
})

test.each([
  ['OFF', '292900', '2930.00', '2930.00'],
  ['ON', '292900', '2929.00', '2929.00'],
  ['ON', '0', '2930.00', '2930.00'],
])('closes replaced: %s, by %s', (setting, substitute, close, last) => {
  g.dConfigMaster.Add('APP_DISABLE_CLOSE_PRICE', setting)
  expect(touchline(`2=104|12=0|28=293000|30=${substitute}`)).toMatchObject({ ClosePrice: close, LTP: last })
  const depth = clsParser.processBestFiveResponse(`66=x|64=207|1=1|2=104|28=293000|30=${substitute}`)
  expect(depth?.ClosePrc).toBe(close)
  const binary = binaryTouchline({
    segment: 1,
    token: 105,
    close: 293000,
    substitute: Number(substitute),
  })
  expect(clsParser.processMultiMTLResponse(binary)).toMatchObject({ ClosePrice: close, LTP: last })
})

test('a binary touchline, byte by byte', () => {
  const bytes = [
    [1, 0, 0, 0], // segment
    [0x6a, 0, 0, 0], // token 106
    [0x00, 0x00, 0x00, 0x00], // updated: 1 January 1980, 0:00
    [0x80, 0x51, 0x01, 0x00], // traded a day later
    [0x39, 0x30, 0x00, 0x00], // last 12345
    [0x00, 0x00, 0x00, 0x80], // bid quantity 2147483648
    [0x06, 0xff, 0xff, 0xff], // bid -250
    [0x7c, 0x00, 0x00, 0x00], // offer quantity 124: the field delimiter as a byte
    [0x7c, 0x35, 0x30, 0x3d], // offer 1026569596: "|50=" as bytes
    [1, 0, 0, 0],
    [2, 0, 0, 0],
    [3, 0, 0, 0],
    [4, 0, 0, 0], // open, high, low, close
    [0, 0, 0, 0], // no locator
    [0, 0, 0, 0],
    [0x64, 0, 0, 0], // indicative close 100
  ]
  const body = String.fromCharCode(...bytes.flat())
  const record = clsParser.processMultiMTLResponse(`66=x|64=203|50=${body}`)
  expect(record).toMatchObject({
    LUT: '1980-01-01 000000',
    LTT: '1980-01-02 000000',
    LTP: '123.45',
    BuyQty: 2147483648,
    BuyPrice: '-2.50',
    SellQty: 124,
    SellPrice: '10265695.96',
    OpenPrice: '0.01',
    HighPrice: '0.02',
    LowPrice: '0.03',
    ClosePrice: '0.04',
    IndicativeClosePrice: '1.00',
    DecimalLocator: 100,
  })
  expect(record?.Scrip?.toString()).toBe('1-1-106')
})

test('shorter binary touchlines change less', () => {
  const quote = { segment: 1, token: 107, updated: 60, last: 500, close: 400, indicative: 450 }
  const read = (length: number, changes = {}) =>
    clsParser.processMultiMTLResponse(binaryTouchline({ ...quote, ...changes }, length))
  expect(read(7)).toBeUndefined()
  expect(read(8)).toMatchObject({ LUT: '', LTP: '' })
  expect(read(55)).toMatchObject({ LUT: '1980-01-01 000100', LTP: '' })
  expect(read(64)).toMatchObject({ LTP: '5.00', IndicativeClosePrice: '4.50' })
  expect(read(60, { last: 510 })).toMatchObject({ LTP: '5.10', IndicativeClosePrice: '4.50' })
  expect(read(64, { indicative: 0 })).toMatchObject({ IndicativeClosePrice: 0 })
})

test('both forms of a touchline write into one record; a last price alone has its own', () => {
  const record = touchline('2=108|12=1000|28=900|17=77|16=950|13=5|33=1.2')
  const binary = clsParser.processMultiMTLResponse(
    binaryTouchline({ segment: 1, token: 108, last: 1100, close: 900 }),
  )
  expect(binary).toBe(record)
  expect(record).toMatchObject({ LTP: '11.00', Volume: 77, ATP: '9.50', LTQ: 5, PercNetChange: '1.20' })

  const last = clsParser.processLTPMultiTouchLineResponse('66=x|64=205|1=1|2=108|12=1200|28=900')
  expect(last).toMatchObject({ LTP: '12.00', ClosePrice: '9.00', Volume: 0 })
  expect(record?.LTP).toBe('11.00')
})

test('the market depth has five levels, whatever the sides hold', () => {
  const depth = (fields: string) => clsParser.processBestFiveResponse(`66=x|64=207|1=1|2=109|9=100|${fields}`)
  const record = depth(
    '14=09:15:02 2025-06-27|15=2025-06-27 091503|12=294505|28=293000|23=812500|24=790100|19=7|20=1|89=3' +
      '|19=120$20=294500$45=3$21=80$22=294510$46=2|19=10$20=294400$45=1|21=5$22=294600$46=1',
  )
  expect(record).toMatchObject({
    LTP: '2945.05',
    ClosePrc: '2930.00',
    LUT: '09:15:03 2025-06-27',
    LTT: '09:15:02 2025-06-27',
    TotBuyQty: '812500',
    OpenPrc: '',
    OI: '',
    TER: '',
    PriceFormat: 2,
  })
  expect(record?.BestFiveData).toEqual([
    {
      RowIndex: 0,
      sBuyers: '3',
      sBidQty: '120',
      sBid: '2945.00',
      sSellers: '2',
      sAskQty: '80',
      sAsk: '2945.10',
    },
    { RowIndex: 1, sBuyers: '1', sBidQty: '10', sBid: '2944.00', sSellers: '', sAskQty: '', sAsk: '' },
    { RowIndex: 2, sBuyers: '', sBidQty: '', sBid: '', sSellers: '1', sAskQty: '5', sAsk: '2946.00' },
    { RowIndex: 3, sBuyers: '', sBidQty: '', sBid: '', sSellers: '', sAskQty: '', sAsk: '' },
    { RowIndex: 4, sBuyers: '', sBidQty: '', sBid: '', sSellers: '', sAskQty: '', sAsk: '' },
  ])

  clsParser.processTERResponse('66=x|64=208|1=1|2=109|39=2700.10-3100.00')
  expect(depth('12=1|89=0')?.TER).toBe('2700.10-3100.00')
  expect(depth('12=1|39=1.00-2.00|89=0')?.TER).toBe('1.00-2.00')
})

test('an HTTP quote', () => {
  const row = snapshotRow({
    MarketSegment: 'NSE_EQ',
    Token: '110',
    UpdateTime: '27-Jun-2025 09:15:03',
    Price: '',
    Change: -0.456,
    BestBuyQuantity: '12',
    BestBuyPrice: 99.5,
    BestSellPrice: 100.5,
    Volume: '1000',
    OldPrice: 101,
    PriceDifference: '-0.5',
    OpenPrice: 100,
    HighPrice: 102,
    LowPrice: 98,
    FiftyTwoWeekHigh: 150,
    FiftyTwoWeekLow: 80,
  })
  const read = (type: string) =>
    clsParser.processCMOTTouchLineResponse({
      req: '/NSE_EQ/110',
      resp: { ResponseObject: { type, resultset: [row] } },
    })
  expect(read('error')).toBeUndefined()
  expect(read('success')).toMatchObject({
    LTP: '',
    LUT: '2025-06-27 091503',
    PercNetChange: '-0.46',
    NetChangeInRs: '-0.50',
    BuyQty: 12,
    BuyPrice: 99.5,
    ClosePrice: 101,
    Volume: 1000,
    LifeTimeHigh: 150,
  })
})

test('a price reads the same in whichever way it is written', () => {
  for (const sent of ['1', '5', '99', '100', '101', '0250', '12345', '2147483647', '-250', '150.5', '7x'])
    expect(touchline(`2=120|12=1|25=${sent}`)?.OpenPrice).toBe(clsParser.priceFormatter(sent, 100, 2))
  expect(touchline('2=120|x25=7|=3|999=1|12=1|12=200|25=|38=a=b')).toMatchObject({
    LTP: '2.00',
    OpenPrice: '',
    DPR: 'a=b',
  })
})
