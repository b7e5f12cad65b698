// A user without a power of attorney must authorise the depository before shares can be sold for delivery.
import { depositoryAccount } from '@/account/depository-account'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { toWhole, type Numeric } from '@/market/figures/numbers'
import { TransactionService } from '@/services'
import { modal } from '@/ui/overlays'
import {
  goOn,
  isCdsl,
  isNsdl,
  stop,
  takesSeveralScrips,
  type DepositoryCheck,
  type EDISRequestRecord,
  type Sale,
} from '../screen/authorisation'
import { authoriseAfterMarket, authoriseInTurn, authoriseOneScrip } from '../screen/single-scrip'
import type { EDISSummaryProps } from '../screen/summary-requests'

export type { DepositoryCheck, EDISRequestRecord, Sale }

/** What only the order ticket knows of a sale. */
export interface TicketOptions {
  isAMO?: boolean
  /** The pending quantity of the order that is being modified. */
  lastPendingQty?: number
  /** The free quantity of the scrip in the user's holdings. */
  freeQty?: number
}

const sellsShares = ({ side, scrip }: Sale) =>
  !g.User.POAStatus && side === c.C_S_ORDER_SELL_TEXT && scrip.InstrumentName.toUpperCase() === 'EQUITIES'

/** Whether the sale has to be checked with the depository at all. */
export function checkForEDISFlag(sale: Sale, { lastPendingQty }: TicketOptions = {}) {
  const products: string[] = [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_AMO_DELIVERY_TEXT]
  if (g.User.EdisForMTF) products.push(c.C_S_PRODUCTTYPE_MTF_TEXT)
  const isCovered = lastPendingQty !== undefined && lastPendingQty >= toWhole(sale.quantity)
  return sellsShares(sale) && products.includes(sale.productType) && !isCovered
}

/** The client has no account at a depository that could give the authorisation. */
function stopWithoutAccount() {
  toastservice.showAtBottom('DP details not available.')
  return stop
}

/** Gets the authorisation that a sale needs, if any. Always resolves, and shows its own messages. */
export const checkDepository = (sale: Sale, options: TicketOptions = {}) =>
  safely('DepositoryCheck', 'checkDepository', stop, async () => {
    if (!checkForEDISFlag(sale, options)) return goOn
    const account = await depositoryAccount()
    // At a depository without a name nobody can be asked, and the sale would go out unauthorised.
    if (!account?.sDepository) return stopWithoutAccount()
    const { isAMO, lastPendingQty = 0, freeQty } = options
    if (isAMO) return authoriseAfterMarket(account, sale, freeQty)
    if (!takesSeveralScrips(account)) return authoriseOneScrip(account, sale, freeQty)
    return askOnScreen({ sale: { ...sale, quantity: sale.quantity - lastPendingQty } })
  })

/** The same for all orders of a cart; only its delivery sales count. */
export const checkDepositoryForCart = (orders: readonly Sale[]) =>
  safely('DepositoryCheck', 'checkDepositoryForCart', stop, async () => {
    const cart = orders.filter(
      (one) => one.productType === c.C_S_PRODUCTTYPE_DELIVERY_TEXT && sellsShares(one),
    )
    if (!cart.length) return goOn
    const account = await depositoryAccount()
    if (!account) return stopWithoutAccount()
    if (takesSeveralScrips(account)) return askOnScreen({ cart })
    return isNsdl(account) ? authoriseInTurn(account, cart) : stopWithoutAccount()
  })

async function askOnScreen(props: EDISSummaryProps): Promise<DepositoryCheck> {
  const { default: screen } = await import('../screen/edis-summary.component.vue')
  return (await modal(screen, props, { label: 'eDIS Permission' }).result) ?? stop
}

export interface PlacedSale {
  orderId: Numeric
  clientOrderNumber: Numeric
  quantity: number
  productType: string
  isModification?: boolean
}

const reportedProducts: Record<string, 'D' | 'MF'> = {
  [c.C_S_PRODUCTTYPE_DELIVERY_TEXT]: 'D',
  [c.C_S_PRODUCTTYPE_MTF_TEXT]: 'MF',
}

/** Tells the gateway which authorisation belongs to an accepted order. The order stands even if this fails. */
export function reportAuthorisation(record: EDISRequestRecord | undefined, order: PlacedSale) {
  if (!record?.eDISReqId) return
  const send = (name: string, call: () => Promise<unknown>) =>
    void safely<unknown>('DepositoryCheck', name, undefined, call)
  send('updateEDISReqRefNo', () => TransactionService.updateEDISRefNo(order.orderId, record.eDISReqId))

  const [account] = g.User.DPDetails
  if (g.User.POAStatus || !account || !(isCdsl(account) || isNsdl(account))) return
  const { status: _, ...authorisation } = record
  send('insertEDISCDSLResponse', () =>
    TransactionService.insertEDISResponse({
      ...authorisation,
      sUserCode: g.User.userCode,
      sRequestType: order.isModification ? 'Order Modify' : ' Order Entry',
      nOrderQty: order.quantity,
      nClientOrderNo: order.clientOrderNumber,
      sProductCode: 'ZOLT',
      sProductType: reportedProducts[order.productType] ?? '',
    }),
  )
}
