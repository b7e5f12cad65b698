import { findIn } from '@/account/facts/find-in'
import type { Fact } from '@/account/send'
import { rowsFrom, TransactionService, type MFOrderRow } from '@/services'
import { prepareOrder } from '../orders/fund-order-rows'

const filter = {
  exchangeCode: 0,
  amcCode: 0,
  transactionType: 'A',
  orderStatus: 0,
  subOrderStatus: -1,
  OBType: 'C',
}

const readOrder = ({ transaction_number }: MFOrderRow) =>
  findIn(
    (pageNo, noOfRecordPerPage) =>
      rowsFrom(TransactionService.getMFCurrentdayAndHistoric({ ...filter, pageNo, noOfRecordPerPage })),
    (row) => String(row.transaction_number) === String(transaction_number),
  )

/** What a change writes anew. */
const size = ['app_amount', 'app_units', 'term_all_units'] as const

const isOther = (order: MFOrderRow, now: MFOrderRow) =>
  size.some((name) => order[name] !== undefined && now[name] !== undefined && order[name] !== now[name])

/** A fund order can still be changed, and is as large as the client saw it. */
export const openFundOrder = (order: MFOrderRow): Fact => ({
  async recheck() {
    const now = await readOrder(order)
    if (!now || !prepareOrder(now, true).modifyCancelbutton.isModifyAllow)
      return 'This order can no longer be changed, so nothing was sent. Please check your mutual fund orders.'
    return isOther(order, now)
      ? 'This order has been changed on another device, so nothing was sent. Please open it again from your orders.'
      : ''
  },
})
