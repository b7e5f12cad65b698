import { expect, test, vi } from 'vitest'
import { holdings } from '@/account/holdings'
import { toastservice } from '@/core/dialogs'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { checkHoldings, heldSells } from './holdings-check'

vi.mock('@/account/holdings', async (real) => ({
  ...(await real<object>()),
  getHoldingsData: async () => true,
}))
const read = vi.spyOn(holdings, 'read').mockResolvedValue([])
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

const order = (symbol: string, segment: number, TransactionType: 'BUY' | 'SELL', Quantity: number) => ({
  scripDetail: Object.assign(new clsScripDetail(), {
    symbol,
    ISIN: `INE ${symbol}`,
    InstrumentName: 'EQUITIES',
    ProductType: 'DELIVERY',
    scripDet: new clsScripKey(segment, symbol),
    TransactionType,
    Quantity,
  }),
})

test('the same shares are not sold on two exchanges', async () => {
  g.User.HoldingHash = new Map([['INE ITC', { TOTALFREEQUANTITY: 60 }]]) as never
  const [onNse, onBse, rest] = [
    order('ITC', 1, 'SELL', 40),
    order('ITC', 3, 'SELL', 40),
    order('ITC', 3, 'SELL', 20),
  ]
  const [unheld, purchase] = [order('TCS', 1, 'SELL', 1), order('TCS', 1, 'BUY', 5)]
  const found = await checkHoldings([onNse, onBse, rest, unheld, purchase])
  expect(found?.placeable).toEqual([purchase, onNse, rest])
  expect(found?.message).toContain('scrip(s): ITC, TCS.')
  expect(await checkHoldings([onNse, purchase])).toEqual({ placeable: [onNse, purchase], message: '' })
})

test('the holdings are read once more before a sale is refused: shares can have been credited', async () => {
  g.User.HoldingHash = new Map()
  const sale = order('ITC', 1, 'SELL', 40)
  read.mockResolvedValueOnce(undefined)
  expect(await checkHoldings([sale])).toBeUndefined()
  expect(said).toHaveBeenCalledExactlyOnceWith('Your holdings could not be loaded, please try again.')

  read.mockImplementationOnce(async () => {
    g.User.HoldingHash = new Map([['INE ITC', { TOTALFREEQUANTITY: 40 }]]) as never
    return []
  })
  expect(await checkHoldings([sale])).toEqual({ placeable: [sale], message: '' })
})

test.each([
  [true, 'You no longer hold enough of ITC, so nothing was sent.'],
  [false, ''],
])(
  'shares that are no longer free hold a cart back: with a power of attorney %s',
  async (POAStatus, told) => {
    Object.assign(g.User, { POAStatus, HoldingHash: new Map() })
    expect(await heldSells([order('ITC', 1, 'SELL', 40)]).recheck()).toBe(told)
  },
)
