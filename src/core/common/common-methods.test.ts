import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { CommonMethods } from '.'

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  g.dConfigMaster.Clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('amounts', () => {
  test.each([
    [1234, '1.23 K'],
    [999, '999'],
    [-2500, '-2.5 K'],
    [100000, '1 Lac'],
    ['15000000', '1.5 Cr.'],
    [2e12, '200000 Cr.'],
    [0, '0'],
    [1005, '1.01 K'],
    ['abc', '0.00'],
  ])('%o is short %s', (value, text) => expect(CommonMethods.kFormatter(value)).toBe(text))

  test('open interest is never rounded up', () =>
    expect([1234567, 0, 'abc', 110000].map(CommonMethods.kFormatterOI)).toEqual([
      '12.34 L',
      '0.00',
      '0.00',
      '1.1 L',
    ]))

  test('long numbers are shortened, others keep their type', () =>
    expect([1234567, '12345678'].map(CommonMethods.kFormatterGreater12Digits)).toEqual([1234567, '1.23 Cr.']))

  test.each([
    [1234567.5, '12,34,567.50'],
    ['+5.5', '+5.50'],
    ['-1234', '-1,234.00'],
    ['83.1475', '83.1475'],
    [0.1 + 0.2, '0.30'],
    [1234.5678901, '1,234.57'],
    [-0.001, '-0.001'],
    ['', ''],
    ['NA', ''],
  ])('%o is grouped %s', (value, text) => expect(CommonMethods.getNumberWithCurrencyFormat(value)).toBe(text))

  test('a unit stays behind its number', () => {
    expect(CommonMethods.commaFormatter('1234567 Shares each')).toBe('12,34,567.00 Shares')
    expect(CommonMethods.commaFormatter('1234567 Shares', 'Y')).toBe('12,34,567 Shares')
    expect(CommonMethods.commaFormatter(undefined)).toBe('0.00')
  })
})

describe.each(['Asia/Kolkata', 'America/New_York'])('dates in %s', (zone) => {
  const before = process.env.TZ
  beforeEach(() => {
    process.env.TZ = zone
  })
  afterEach(() => {
    process.env.TZ = before
  })

  test('orders, trades and alerts say when', () => {
    const morning = '2024-06-07 09:05:07'
    expect(CommonMethods.getOrderDateTime(morning)).toBe('09:05:07 AM, 07 Jun `24')
    expect(CommonMethods.getTradeTime('2024-06-07 13:05:07')).toBe('01:05:07 PM')
    expect(CommonMethods.getAlertsDateTime(new Date(2024, 5, 7, 0, 30))).toBe('00:30 AM, 07 Jun `24')
    expect(CommonMethods.getAlertsDateTime(new Date(2024, 5, 7, 12, 10), 'T')).toBe('12:10 PM')
    expect(CommonMethods.getOrderDateTime(undefined)).toBe('')
  })

  test('exchange seconds are read on the local clock', () => {
    const seconds = (Date.UTC(2024, 0, 25, 15, 30) - Date.UTC(1980, 0, 1)) / 1000
    expect(CommonMethods.ConvertToDateObjAmPM(seconds)).toBe('03:30 PM')
  })

  test('an issue is ahead, running or over, whatever the time of day', () => {
    vi.useFakeTimers({ now: new Date(2024, 5, 7, 23, 59) })
    expect(['08/06/2024', '07/06/2024', '06/06/2024'].map(CommonMethods.dateCompare)).toEqual([
      c.C_S_IPO_ORDERSTATUS_UPCOMMING,
      c.C_S_IPO_ORDERSTATUS_ONGOING,
      c.C_S_IPO_ORDERSTATUS_CLOSED,
    ])
  })

  test('payment windows run on Indian time', () => {
    vi.useFakeTimers({ now: new Date('2024-06-07T04:00:00Z') })
    expect(['09:00-09:30', '09:31-10:00', '23:00-01:00', ''].map(CommonMethods.CheckPGDownTime)).toEqual([
      true,
      false,
      false,
      false,
    ])
  })

  test('the day that the gateway names is the day that counts', async () => {
    g.dicTrHolidayMaster.Clear()
    const result = [{ dtNonBusinessDate: '2024-03-25T00:00:00', sDateDescription: 'Holi' }]
    const http = { ...HttpService, getJson: async () => ({ status: true, result }) as never }
    const isHoliday = (day: number) => CommonMethods.GetHolidaysStatus(new Date(2024, 2, day, 10), http)
    expect([await isHoliday(24), await isHoliday(25)]).toEqual([false, true])
    expect(['2024-06-07T20:00:00.000Z', '2024-06-07', ''].map(CommonMethods.mfDateFormat)).toEqual([
      '07 Jun 2024',
      '07 Jun 2024',
      '',
    ])
  })

  test('the corporate-data day survives a second conversion', () => {
    const day = CommonMethods.getCDSDate(new Date(2024, 5, 7, 23))
    expect([day, CommonMethods.getCDSDate(day)]).toEqual(['07-Jun-2024', '07-Jun-2024'])
  })
})

test('days between dates ignore times and clock changes', () =>
  expect(CommonMethods.CalculateDays(new Date(2024, 2, 12, 1), new Date(2024, 2, 8, 23))).toBe(4))

test.each([
  ['25JAN2024', '25 JAN 2024'],
  ['2024-01-25', '25 JAN 2024'],
  ['25-Jan-2024', '25 JAN 2024'],
])('expiry %s shows as %s', (expiry, text) => expect(CommonMethods.getFormattedExpirydate(expiry)).toBe(text))

test('a master row becomes a scrip that an order can be made for', () => {
  const row = {
    nMarketSegmentId: 2,
    nToken: '43210',
    sSymbol: ' NIFTY ',
    sSeries: '',
    sInstrumentName: 'OPTIDX ',
    nExpiryDate: String((Date.UTC(2024, 0, 25) - Date.UTC(1980, 0, 1)) / 1000),
    sOptionType: 'CE',
    nStrikePrice1: '22000.00',
    nRegularLot: '50',
    nPriceTick: '5',
    nPriceBdAttribute: '0',
    sSecurityDesc: 'NIFTY24JAN22000CE',
    sISINCode: '',
  } satisfies ScripMasterRow
  const { scripDetail } = CommonMethods.getScripObject(row)
  expect(scripDetail).toMatchObject({
    symbol: 'NIFTY',
    isIndex: true,
    ExpiryDate: '25JAN2024',
    StrikePrice: '22000.00',
    MarketLot: 50,
    DecimalLocator: '100',
    displayExchange: 'NSE',
  })
  expect(scripDetail.scripDet.toString()).toBe('2-2-43210')
})

describe('option prices', () => {
  test('without time or volatility an option is worth what it brings today', () => {
    expect(CommonMethods.CallOptionValue(100, 100, 10, 20, 0)).toBe(0)
    expect(CommonMethods.PutOptionValue(90, 100, 10, 20, 0)).toBe(10)
    expect(CommonMethods.CallOptionValue(110, 100, 10, 0, 30)).toBeCloseTo(110 - 100 * Math.exp(-3 / 365), 10)
  })

  test.each(['CALL', 'PUT'] as const)('the volatility of a %s comes back from its price', (kind) => {
    const value = kind === 'CALL' ? CommonMethods.CallOptionValue : CommonMethods.PutOptionValue
    const price = value(22000, 22100, 7, 25, 12)
    expect(CommonMethods.ImpliedVolatility(22000, 22100, 7, 12, price, kind)).toBeCloseTo(25, 6)
  })

  test('a price that no volatility explains has none', () =>
    expect([
      CommonMethods.ImpliedVolatility(110, 100, 0, 30, 5, 'CALL'),
      CommonMethods.ImpliedVolatility(0, 1, 0, 1, 1, 'PUT'),
    ]).toEqual([0, 0]))
})

describe('price bands', () => {
  const band = {
    market_segment_id: 1,
    instrument_type: 'EQUITIES',
    scrip_instrument: 'ALL',
    symbol: '',
    symbol_wise: 0,
    lower_ltp: 0,
    higher_ltp: 1e9,
    additional_validation_for: '',
    validation_type: 'PERCENTAGE',
    worst_price_range: 500,
    favourable_price_range: 0,
    alert_type: 'RESTRICTIVE',
  }
  const check = (side: string, price: number, last = 100, type = 'RL', change = {}) => {
    g.arrLTPPriceBandMaster = [{ ...band, ...change }]
    return CommonMethods.validateLTPPriceBand(
      1,
      'INFY',
      'STOCK',
      'EQUITIES',
      type,
      side,
      last,
      90,
      price,
      last,
      100,
      'DELIVERY',
    )
  }
  beforeEach(() => {
    g.ExchManager = { returnPrecisionForPrice: () => 2 } as unknown as typeof g.ExchManager
    g.dMsgMaster.Add('OE125', 'Not above {0}, the limit is {0}')
    g.dMsgMaster.Add('OE126', 'Not below {0}, the limit is {0}')
  })

  test('a price exactly on its limit is inside, at every last price', () => {
    for (let last = 10; last < 500; last += 0.05) {
      const limit = Math.round(last * 105) / 100
      if (Math.abs(limit - last * 1.05) < 1e-9) expect(check('BUY', limit, last).valid, `${last}`).toBe(true)
    }
  })

  test.each([
    ['BUY', 105.05, {}, 'Not above 105.00, the limit is 105.00'],
    ['BUY', 1, {}, ''],
    ['SELL', 94, { validation_type: 'FLAT_PRICE' }, 'Not below 95.00, the limit is 95.00'],
    ['BUY', 94.55, { lower_ltp: 10001 }, ''],
  ])('%s at %d with %o: "%s"', (side, price, change, message) =>
    expect(check(side, price, 100, 'RL', change)).toEqual({
      valid: !message,
      isRestrictive: !!message,
      errorMsg: message,
    }),
  )

  test('without a trade the close is the measure; market orders need a band that asks for them', () => {
    expect(check('BUY', 95, 0).errorMsg).toContain('94.50')
    expect(check('BUY', 999, 100, 'RL-MKT').valid).toBe(true)
    expect(check('BUY', 999, 100, 'RL-MKT', { additional_validation_for: 'RL-MKT' }).valid).toBe(false)
  })
})

test('links carry their query encoded', () => {
  g.PellowPGQSMode = 1
  expect(CommonMethods.createPGURL('a=1', 'base?x=2')).toBe('base?enct=eD0yJmE9MQ==&Mode=1')
  expect(CommonMethods.EncodeToBase64('₹\r\n')).toBe(Buffer.from('₹\n').toString('base64'))
})

test('a session token is kept unreadable and comes back', async () => {
  const stored = await CommonMethods.generatetoken('secret-token', 1)
  expect(stored).not.toContain('secret-token')
  expect(await CommonMethods.generatetoken(stored, 2)).toBe('secret-token')
})

test.each([
  [
    [1, 11, 21, 112],
    ['st', 'th', 'st', 'th'],
  ],
  [
    [2, 12, 22],
    ['nd', 'th', 'nd'],
  ],
])('the %o have the endings %o', (days, endings) =>
  expect(days.map(CommonMethods.getNumberSuffix)).toEqual(endings),
)
