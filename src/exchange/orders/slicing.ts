import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import type { OrderRequest } from '@/services/records'
import type { OrderDraft } from './draft'
import { productIs } from './products'
import { lotSizeOf } from './quantity'

/** How an order above the exchange's freeze quantity is split. */
export interface Slicing {
  /** The quantity of each order, the remainder last. */
  quantities: number[]
  /** The lines that tell the user of the split. */
  lines: string[]
}

/** The broker's limit on the number of orders, for an order that would exceed it. */
export interface SliceCap {
  /** The quantity to which the order must be cut down. */
  quantity: number
  line: string
  disclaimer: string
  /** Both together, as HTML for a dialog. */
  message: string
}

/** The most that one order may have, in whole lots: the exchange takes no part of one. 0 when it is not known. */
export const freezeOf = (limit: Numeric | undefined, lot: number) =>
  Math.floor((Number(limit) || 0) / lot) * lot

const freezeQuantityOf = (scrip: clsScripDetail) => freezeOf(scrip.maxSingleTransactionQty, lotSizeOf(scrip))

const sizeText = (scrip: clsScripDetail, quantity: number) =>
  `${Number((quantity / lotSizeOf(scrip)).toFixed(2))} Lots (${quantity} Qty)`

/**
 * The quantities in which an order goes out with slicing on, the remainder last; undefined when it goes out whole. The
 * freeze quantity comes from `freezeOf`.
 */
export function sliceQuantities(instrument: string, product: string, quantity: number, freeze: number) {
  const maySlice = /^(FUT|OPT)/i.test(instrument) && productIs(product, 'sliced')
  if (!maySlice || !(freeze > 0) || quantity <= freeze) return undefined
  const rest = quantity % freeze
  return [...Array<number>((quantity - rest) / freeze).fill(freeze), ...(rest ? [rest] : [])]
}

/** Returns undefined for an order that goes out whole. `isOn`: the user has slicing on for the scrip's segment. */
export function slicingOf(draft: OrderDraft, isOn: boolean): Slicing | undefined {
  const { scrip, product, quantity, exits, original } = draft
  if (!isOn || exits || original || Number(scrip.Spread)) return undefined
  const freeze = freezeQuantityOf(scrip)
  const quantities = sliceQuantities(scrip.InstrumentName, product, quantity, freeze)
  if (!quantities) return undefined
  const rest = quantity % freeze
  const full = `${Math.floor(quantity / freeze)} order(s) of ${sizeText(scrip, freeze)}`
  if (!rest) return { quantities, lines: [`${full} will be placed.`] }
  return { quantities, lines: [full, `1 order of ${sizeText(scrip, rest)} will be placed.`] }
}

/** Returns undefined when the slices are within the limit. Orders that close a position or a holding have none. */
export function sliceCapOf(scrip: clsScripDetail, { quantities }: Slicing): SliceCap | undefined {
  const most = Math.trunc(Number(g.User.maxOrderSlices)) || 0
  if (most <= 0 || quantities.length <= most) return undefined
  const freeze = freezeQuantityOf(scrip)
  const line = `Total ${most} orders will be placed. In each order maximum ${sizeText(scrip, freeze)} is allowed. `
  const limit = `Maximum ${most} orders can be placed due to system configuration.`
  return {
    quantity: most * freeze,
    line,
    disclaimer: `Disclaimer: ${limit}`,
    message: `${line}<br/><br/> <b>Disclaimer</b>: ${limit}`,
  }
}

/** One copy of the request for each slice. */
export const sliceRequest = (request: OrderRequest, { quantities }: Slicing): OrderRequest[] =>
  quantities.map((quantity) => ({
    ...request,
    quantity,
    freeze_quantity: 0,
    // A slice cannot disclose more than it holds; 0 discloses all of it.
    disclosed_quantity: request.disclosed_quantity < quantity ? request.disclosed_quantity : 0,
  }))

/** What `outcomeOf` calls the slices, so that a refused one can be named. */
export const sliceNames = (scrip: clsScripDetail, { quantities }: Slicing) =>
  quantities.map(
    (quantity, index) => `Order ${index + 1} of ${quantities.length}, ${sizeText(scrip, quantity)}`,
  )
