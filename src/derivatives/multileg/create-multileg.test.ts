import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { future } from '@/core/database/testing/sample-rows'
import { AlertService, toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { TransactionService } from '@/services'
import { ChainContract } from '../public/chain-contract'
import { CreateMultilegPage, legText } from './create-multileg.page'

const openTicket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const alert = vi.spyOn(AlertService, 'showAlert').mockResolvedValue()
const carts = vi.spyOn(TransactionService, 'getAllOrdercarts')
vi.spyOn(CommonMethods, 'isLoginAllowed').mockReturnValue(true)

const quotes = { tick: () => ({ LTP: '12.50' }) as ReturnType<ChainContract['quotes']['tick']> }
const option = (nToken: number, nExpiryDate1 = '27JUN2024') => {
  const fields = { sInstrumentName: 'OPTSTK', sOptionType: 'CE', nStrikePrice1: '600.00' }
  return new ChainContract(future(1, { nToken, nExpiryDate1, ...fields }), quotes)
}
const [first, second, third, fourth] = [option(1), option(2), option(3, '25JUL2024'), option(4)]

function open(cart = 'OFF') {
  g.dConfigMaster.Add('APP_DERIVATIVE_CART', cart)
  const page = make(CreateMultilegPage)
  page.onCreate()
  return page
}

beforeEach(() => {
  vi.clearAllMocks()
  g.User.isGuestUser = false
  carts.mockResolvedValue({ status: 'success', data: [] })
})

test('two or three legs open the ticket, the newest first and with their prices', () => {
  const page = open()
  page.checkUncheck(first)
  page.openMultiLegEntry()
  expect([said.mock.calls, openTicket.mock.calls]).toEqual([[['Minimum 2 legs are required']], []])

  for (const leg of [second, third, fourth]) page.checkUncheck(leg)
  expect([page.isFull, page.arrList.map(legText)]).toEqual([
    true,
    ['25 JUL 600 CE', '27 JUN 600 CE', '27 JUN 600 CE'],
  ])
  page.checkUncheck(second)
  page.openMultiLegEntry()
  expect(openTicket.mock.lastCall?.[0]).toMatchObject({
    productType: 'MULTILEGORDER',
    hasLegsFromBelow: true,
    scripDetl: { scripDet: { token: 3 } },
    spread: [{ legToken: 3, legprice: '12.50', selmarketlegPrice: '12.50', totallegLot: 1 }, { legToken: 1 }],
  })
})

test('a single contract is enough for an order cart', () => {
  const page = open('on')
  page.checkUncheck(first)
  page.openMultiLegEntry()
  expect(page.cartScripObjects).toMatchObject([{ scripDetail: { scripDet: { token: 1 } }, LTP: '12.50' }])
})

test('a guest is refused before anything else', () => {
  g.User.isGuestUser = true
  const page = open()
  page.checkUncheck(first)
  page.openMultiLegEntry()
  expect(alert).toHaveBeenCalledWith('Register now to access this feature!', 'Order Error!')
  expect([said.mock.calls, openTicket.mock.calls]).toEqual([[], []])
})
