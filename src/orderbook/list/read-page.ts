import { markRaw } from 'vue'
import { Kind, type ListedKind, type Order } from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import {
  parentOf,
  prepareGTD,
  prepareMultileg,
  prepareNormal,
  prepareSip,
} from '@/orderactions/public/prepare-rows'
import { replyText, TransactionService, type ApiResponse, type OrderCounts, type Reset } from '@/services'
import type { OrderMode } from '../orderbook.routes'

export interface OrderQuery {
  kind: ListedKind
  mode: OrderMode
}

export interface OrderPage {
  /** The legs of bracket orders are among them. */
  rows: Order[]
  isLast: boolean
  counts?: OrderCounts
}

const statusCodes = { open: 1, completed: 2, all: -1 } as const

async function request({ kind, mode }: OrderQuery, page: number, reset: Reset) {
  const [size, status] = [settings.ordersPerPage, statusCodes[mode]]
  const prepared = <Row>(reply: ApiResponse<Row[], OrderCounts>, prepare: (row: Row) => Order) => ({
    reply,
    rows: reply.status === 'success' ? (reply.data || []).map((row) => markRaw(prepare(row))) : undefined,
  })
  switch (kind) {
    case Kind.normal:
      return prepared(await TransactionService.getOrderBook(page, size, status, reset), prepareNormal)
    case Kind.gtd:
      return prepared(await TransactionService.getGTDOrderBook(page, size, status, reset), prepareGTD)
    case Kind.sip:
      return prepared(await TransactionService.getEQSIPOrderBook(page, size, status, reset), prepareSip)
    default: {
      const type = kind === Kind.spread ? 'spread' : 'multileg'
      const reply = await TransactionService.getMultilegOrderBook(page, size, type, status, reset)
      return prepared(reply, (row) => prepareMultileg(row, kind))
    }
  }
}

/** The gateway lists a cover order as open while its stop-loss is, and a bracket order even after it has ended. */
function isOver(order: Order) {
  if (order.kind !== Kind.normal || parentOf(order)) return false
  const { displayProductType: product, status: own, bracket_details: exits } = order
  if (product === c.C_S_PRODUCTTYPE_MP_TEXT) return own === c.C_S_ORDERSTATUS_EXECUTED_TEXT
  const status = exits.bo_order_status || own
  return (
    product === c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT &&
    (status === c.C_S_ORDERSTATUS_COMPLETED_TEXT || status === c.C_S_ORDERSTATUS_BOCONVERTED_TEXT)
  )
}

const listed = (rows: Order[], mode: OrderMode) =>
  mode === 'open' ? rows.filter((row) => !isOver(row)) : rows

/** Requests a page; the first is 1. Rejects unless the gateway says "success". */
export async function readPage(query: OrderQuery, page: number): Promise<OrderPage> {
  const { reply, rows } = await request(query, page, 'true')
  if (!rows) throw new Error(replyText(reply) || 'The gateway refused the order list.')
  return {
    rows: listed(rows, query.mode),
    isLast: rows.length < settings.ordersPerPage,
    counts: reply.metadata,
  }
}

/**
 * A fill between two requests can move an order to a page that has come already, so several are asked for at once. A
 * phone has six connections to a server, and an order that is sent meanwhile must not wait for one.
 */
const PAGES_AT_ONCE = 4

/** Requests the pages that follow `pageNo`, as many at once as may be, up to page `last` but at least one. */
export async function readPages(query: OrderQuery, pageNo: number, last: number) {
  const count = Math.max(1, Math.min(PAGES_AT_ONCE, last - pageNo))
  const replies = await Promise.all(
    Array.from({ length: count }, (_, at) => readPage(query, pageNo + at + 1)),
  )
  const reply = replies.find(({ isLast }) => isLast) ?? replies.at(-1)!
  return { ...reply, rows: replies.flatMap(({ rows }) => rows), pageNo: pageNo + replies.indexOf(reply) + 1 }
}

/** The first page as the reply cache has it. Nothing is sent. */
export const readCachedPage = async (query: OrderQuery) =>
  listed((await request(query, 1, 'false')).rows ?? [], query.mode)
