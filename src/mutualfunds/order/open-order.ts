import type { Fact } from '@/account/send'
import { settings } from '@/core/settings'
import { rowsFrom, TransactionService, type MFOrderRow } from '@/services'
import { prepareOrder } from '../orders/fund-order-rows'

/** A gateway that ignores the page number would be asked for ever. */
const mostPages = 100

async function readOrder({ transaction_number }: MFOrderRow) {
  const size = Number(settings.ordersPerPage)
  const filter = { exchangeCode: 0, amcCode: 0, transactionType: 'A', orderStatus: 0, subOrderStatus: -1 }
  for (let pageNo = 1; pageNo <= mostPages; pageNo++) {
    const page = { ...filter, OBType: 'C', pageNo, noOfRecordPerPage: size }
    const rows = await rowsFrom(TransactionService.getMFCurrentdayAndHistoric(page))
    const found = rows.find((row) => String(row.transaction_number) === String(transaction_number))
    if (found || rows.length < size) return found
  }
  return undefined
}

/** A fund order can still be changed. */
export const openFundOrder = (order: MFOrderRow): Fact => ({
  async recheck() {
    const now = await readOrder(order)
    return now && prepareOrder(now, true).modifyCancelbutton.isModifyAllow
      ? ''
      : 'This order can no longer be changed, so nothing was sent. Please check your mutual fund orders.'
  },
})
