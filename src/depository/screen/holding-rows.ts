// The rows of the authorisation screen, and the depository's rules for their quantities.
import { clsConstants as c } from '@/core/constants'
import { toDecimals, toWhole } from '@/market/figures/numbers'
import type { DPQtyRow, EDISLimits } from '@/services'

/** A figure is NaN when the gateway has not told it: such a quantity can be neither offered nor compared. */
export interface HoldingRow {
  sISINCode: string
  sSecurityDesc: string
  nSettlementType: number
  eDISRequestQty: number
  eDISCheckQty: number
  eDISDPQty: number
  ApprovedQuantity: number
  TotalFreeQty: number
  TodayFreeQty: number
  ClosePrice: number
  /** Only on the row of the sale that waits: its quantity. */
  orderQty?: number
  /** The quantity that is filled in at first, and again when the field is left empty. */
  offeredQty: number
  /** The quantity field's text. */
  nEDISQty: string
  isSelected: boolean
  /** The user can't change whether it is selected. */
  isLocked: boolean
  showInvalidQty: boolean
}

/** What was typed; 0 while there is no number. */
const quantityOf = (row: HoldingRow) => toWhole(row.nEDISQty) || 0

const figuresOf = (row: DPQtyRow) => ({
  sISINCode: row.sISINCode,
  sSecurityDesc: row.sSecurityDesc,
  nSettlementType: toWhole(row.nSettlementType),
  eDISRequestQty: toWhole(row.eDISRequestQty),
  eDISCheckQty: toWhole(row.eDISCheckQty),
  eDISDPQty: toWhole(row.eDISDPQty),
  ApprovedQuantity: toWhole(row.ApprovedQuantity),
  TotalFreeQty: toWhole(row.TotalFreeQty),
  TodayFreeQty: toWhole(row.TodayFreeQty),
  ClosePrice: row.ClosePrice ?? NaN,
})

const offering = (offeredQty: number) => ({
  offeredQty,
  nEDISQty: Number.isNaN(offeredQty) ? '' : String(offeredQty),
  showInvalidQty: false,
})

/** The request names the settlement and the quantity. */
const isNamed = ({ sISINCode, nSettlementType }: HoldingRow | ReturnType<typeof figuresOf>) =>
  !!sISINCode && !Number.isNaN(nSettlementType)

interface Purpose {
  /** The sale that waits: its scrip, its quantity, and what the gateway wants authorised for it. */
  order?: { isin: string; quantity: number; quantityToHold: number }
  isCart?: boolean
}

/** The rows of the "Authenticate" tab, with the order's own first. */
export function rowsToAuthorise(
  holdings: DPQtyRow[],
  limits: EDISLimits | undefined,
  { order, isCart }: Purpose,
) {
  const ignoresHolding = limits?.DPCheck === 0
  const rows = holdings.map((holding): HoldingRow => {
    const row = figuresOf(holding)
    const hasMore = row.eDISDPQty > Math.max(0, row.ApprovedQuantity)
    const requestable = Math.max(0, row.eDISRequestQty)
    if (row.sISINCode !== order?.isin)
      return {
        ...row,
        ...offering(requestable),
        isSelected: !order && hasMore && requestable > 0 && isNamed(row),
        isLocked: !!isCart || !requestable || !isNamed(row),
      }
    const uncovered = ignoresHolding && order.quantityToHold ? order.quantity - row.eDISCheckQty : 0
    return {
      ...row,
      // Without the gateway's figures the sale is authorised for its own quantity.
      ...offering(Number.isNaN(requestable + uncovered) ? order.quantity : Math.max(requestable, uncovered)),
      orderQty: order.quantity,
      isSelected: ignoresHolding
        ? !(row.eDISDPQty < 0)
        : hasMore || Number.isNaN(row.eDISDPQty + row.ApprovedQuantity),
      isLocked: true,
    }
  })
  return [...rows.filter(isOrderRow), ...rows.filter((row) => !isOrderRow(row))]
}

export const isOrderRow = (row: HoldingRow) => row.orderQty !== undefined

/** The rows of the "Revoke" tab. NSDL has no waiting time, so with `allowsAll` the gateway's flag is ignored. */
export const rowsToRevoke = (holdings: DPQtyRow[], { allowsAll = false, isCart = false }) =>
  holdings
    .filter(({ ApprovedQuantity }) => ApprovedQuantity === undefined || ApprovedQuantity > 0)
    .map((holding): HoldingRow => {
      const row = figuresOf(holding)
      const isAllowed = (allowsAll || holding.RevokeAllow) && row.ApprovedQuantity > 0 && isNamed(row)
      return {
        ...row,
        ...offering(row.ApprovedQuantity),
        isSelected: isAllowed && row.eDISDPQty >= row.ApprovedQuantity,
        isLocked: isCart || !isAllowed,
      }
    })

/** Whether a typed quantity is missing, or too small for the sale that waits. */
export const isTooSmall = (row: HoldingRow) =>
  quantityOf(row) <= 0 || (!!row.orderQty && quantityOf(row) < row.orderQty - row.eDISCheckQty)

/** The value of a request, in whole rupees for each row, as the depository counts it. */
export const requestValue = (rows: HoldingRow[]) =>
  rows.reduce((sum, row) => sum + toWhole(toDecimals(row.ClosePrice * quantityOf(row), 2)), 0)

function limitFaults(rows: HoldingRow[], limits: EDISLimits | undefined) {
  if (!limits) return []
  const value = requestValue(rows)
  // The depository checks the limits that the gateway has not told.
  const { MaxTranCount = NaN, UserTranCount = NaN, Singletrans = NaN } = limits
  const { PerDayTransactionvalue = NaN, ValueUtilized = NaN } = limits
  return [
    MaxTranCount <= UserTranCount && c.C_S_EDIS_ODRREQ_ERRMSG1,
    value > Singletrans && c.C_S_EDIS_ODRREQ_ERRMSG2,
    value > PerDayTransactionvalue - ValueUtilized && c.C_S_EDIS_ODRREQ_ERRMSG3,
  ]
}

function authorisationFault(row: HoldingRow) {
  const quantity = quantityOf(row)
  if (quantity <= 0) return c.C_S_EDIS_ODRREQ_ERRMSG5
  if (row.orderQty !== undefined) {
    const missing = row.orderQty - row.ApprovedQuantity - row.TodayFreeQty
    if (missing > row.TotalFreeQty || (quantity < row.eDISRequestQty && missing > quantity))
      return c.C_S_EDIS_ODRREQ_ERRMSG4
  }
  if (quantity > row.eDISDPQty - row.ApprovedQuantity) return c.C_S_EDIS_ODRREQ_ERRMSG6
}

function revocationFault(row: HoldingRow) {
  if (quantityOf(row) <= 0) return c.C_S_EDIS_ODRREQ_ERRMSG8
  if (quantityOf(row) > row.ApprovedQuantity) return c.C_S_EDIS_ODRREQ_ERRMSG7
}

/** Marks the first faulty row, fills in its quantity if it has none, and returns its fault. */
function markFirstFault(rows: HoldingRow[], faultOf: (row: HoldingRow) => string | undefined) {
  for (const row of rows) row.showInvalidQty = false
  const row = rows.find(faultOf)
  if (!row) return
  const fault = faultOf(row)
  row.showInvalidQty = true
  if (quantityOf(row) <= 0) row.nEDISQty = String(row.offeredQty)
  return fault
}

/** Why the selected rows can't be authorised, as a numbered list; "" when they can. */
export const validateAuthorisation = (rows: HoldingRow[], limits: EDISLimits | undefined) =>
  [...limitFaults(rows, limits), markFirstFault(rows, authorisationFault)]
    .flatMap((fault) => fault || [])
    .map((fault, index) => `${index + 1}.${fault}`)
    .join('\n\n')

/** Why the selected rows can't be revoked; "" when they can. */
export const validateRevocation = (rows: HoldingRow[]) => markFirstFault(rows, revocationFault) ?? ''
