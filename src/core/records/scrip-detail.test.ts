import { expect, test } from 'vitest'
import { clsConstants } from '@/core/constants'
import { clsScripDetail, clsScripKey } from '.'

const named = (segment: number, fields: Partial<clsScripDetail>) => {
  const scrip = Object.assign(new clsScripDetail(), fields)
  scrip.scripDet = new clsScripKey(segment, '1')
  scrip.formatScripDisplayName()
  return [scrip.displayExchange, scrip.displayExpiryDate, scrip.displayStrikePrice, scrip.displayOptionType]
}

test.each([
  [
    'an option',
    2,
    { ExpiryDate: '25JAN2024', StrikePrice: '48000.00', OptionType: 'CE' },
    '25JAN2024,48000,CE',
  ],
  [
    'a currency option',
    13,
    { ExpiryDate: '25JAN2024', StrikePrice: '83.2500', OptionType: 'PE' },
    '25JAN2024,83.25,PE',
  ],
  ['a future', 2, { ExpiryDate: '25JAN2024', StrikePrice: '-1', OptionType: 'XX' }, '25JAN2024,,'],
  ['a share', 3, { ExpiryDate: '0', StrikePrice: '0.00', OptionType: '' }, ',,'],
  ['a share from an order row', 1, { ExpiryDate: 'NA', StrikePrice: 'NA', OptionType: 'NA' }, ',,'],
])('the name line of %s', (_, segment, fields, line) => {
  const [exchange, ...rest] = named(segment, fields)
  expect(exchange).toMatch(/^(NSE|BSE|NSECDS)$/)
  expect(rest.join()).toBe(line)
})

test('a scrip that was stored as JSON comes back whole', () => {
  const scrip = Object.assign(new clsScripDetail(), {
    symbol: 'SENSEX',
    Series: 'EQ',
    InstrumentName: 'OPTIDX',
  })
  scrip.scripDet = new clsScripKey(clsConstants.C_V_BSE_DERIVATIVES, '9')
  scrip.formatScripDisplayName()
  const { scripDet, ...fields } = JSON.parse(JSON.stringify(scrip))
  const again = Object.assign(new clsScripDetail(), fields)
  Object.assign(again.scripDet, scripDet)
  expect([again.Series, again.InstrumentName, again.ExchangeName]).toEqual(['EQ', 'OPTIDX', 'BSE'])
  expect(String(again.scripDet)).toBe(String(scrip.scripDet))
})
