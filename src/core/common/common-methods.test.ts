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
  vi.unstubAllEnvs()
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
    ['83.2500', '83.2500'],
    ['123456789012.34', '1,23,45,67,89,012.34'],
    [123456789012.34, '1,23,45,67,89,012.34'],
    [0.3 - 0.1 - 0.2, '0.00'],
    ['-0.00', '0.00'],
    [0.1 + 0.2, '0.30'],
    [1234.5678901, '1,234.57'],
    [-0.001, '-0.001'],
    ['', ''],
    ['NA', ''],
  ])('%o is grouped %s', (value, text) => expect(CommonMethods.getNumberWithCurrencyFormat(value)).toBe(text))

  test('all decimals are kept where they are asked for', () =>
    expect(
      [1234567, '1234.50', 0.1 + 0.2, 1 / 30].map(
        CommonMethods.getNumberWithCurrencyFormatWithMaxFractionDig,
      ),
    ).toEqual(['12,34,567', '1,234.50', '0.3', '0.03333333']))

  test('a unit stays behind its number', () => {
    expect(CommonMethods.commaFormatter('1234567 Shares each')).toBe('12,34,567.00 Shares')
    expect(CommonMethods.commaFormatter('1234567 Shares', 'Y')).toBe('12,34,567 Shares')
    expect(CommonMethods.commaFormatter(undefined)).toBe('0.00')
  })
})

describe.each(['Asia/Kolkata', 'America/New_York'])('dates in %s', (zone) => {
  beforeEach(() => void vi.stubEnv('TZ', zone))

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
    const holi = { dtNonBusinessDate: '2024-03-25T00:00:00', sDateDescription: 'Holi' }
    const result = [null, { ...holi, dtNonBusinessDate: null }, holi]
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

  test.each([
    '2024-06-07',
    '7-Jun-2024',
    '07/Jun/2024',
    '6/7/2024 11:30PM',
    '2024-06-07 00:10:00',
    '07-Jun-24',
  ])('%s is the 7th of June', (text) => {
    expect(CommonMethods.getCDSDate(text)).toBe('07-Jun-2024')
    expect(CommonMethods.CalculateDays(text, new Date(2024, 5, 10, 1))).toBe(3)
  })

  test('a time that names its zone is shown by the clock of the phone; no time is shown as none', () => {
    const moment = new Date(2024, 5, 7, 9, 5, 7)
    expect(CommonMethods.getAddendumNoticeDateFormat(moment.toISOString())).toBe('07-Jun-2024 09:05:07')
    expect(CommonMethods.getUTCsDateTime('2024-06-07T20:05:00+05:30')).toBe('02:35 PM, 07 Jun `24')
    expect(['', 'NA'].map((text) => CommonMethods.getAlertsDateTime(text))).toEqual(['', ''])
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
    nPriceDen: '',
    nAVMSellMargin: 0,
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
    priceDenominator: 1,
    genDenominator: 1,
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
