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

/** A fund order can still be changed. */
export const openFundOrder = (order: MFOrderRow): Fact => ({
  async recheck() {
    const now = await readOrder(order)
    return now && prepareOrder(now, true).modifyCancelbutton.isModifyAllow
      ? ''
      : 'This order can no longer be changed, so nothing was sent. Please check your mutual fund orders.'
  },
})
