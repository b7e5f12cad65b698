import { readDate } from '@/core/common/read-date'
import { knows, type Known } from '@/core/kinds'
import { amountText } from '@/market/figures/figure-texts'
import { indianNow } from '@/platform/indian-time'
import type { FundsTransaction } from '@/services'

export type TransactionRow = FundsTransaction & {
  /** The row's place in the report: references are not unique across kinds of movement. */
  key: number
  bTodayTransDate: boolean
}

export const toRow = (row: FundsTransaction, key: number): TransactionRow => ({
  ...row,
  key,
  bTodayTransDate: readDate(row.DateTime)?.toDateString() === indianNow().toDateString(),
})

const kinds = {
  A: { name: 'Added', preposition: 'to', sign: '+', colour: 'color-positive' },
  AL: { name: 'Transferred', preposition: 'to', sign: '+', colour: 'color-positive' },
  W: { name: 'Withdrawal', preposition: 'from', sign: '-', colour: 'color-negative' },
}
/** Undefined when the gateway has not said which way the money went. */
const kindOf = ({ type }: FundsTransaction) => type && kinds[type]

export function titleOf(row: FundsTransaction) {
  const kind = kindOf(row)
  return kind ? `${kind.name} ${kind.preposition} ${row.sProductName || '–'}` : row.sProductName
}

export const signedAmountOf = (row: FundsTransaction) =>
  `${kindOf(row)?.sign ?? ''}\u00a0₹\u00a0${amountText(row.nAmount)}`.trim()

interface Status {
  text: string
  tone?: 'good' | 'bad' | 'waiting'
  /** No money has moved. */
  isVoid?: boolean
}

/** By type and `Status`. For an addition 0 means success. */
const statuses: Record<string, Status> = {
  'A 0': { text: 'Success', tone: 'good' },
  'A 1': { text: 'Failed', tone: 'bad', isVoid: true },
  'W PENDING': { text: 'Pending', tone: 'waiting' },
  'W ACCEPTED': { text: 'Accepted', tone: 'good' },
  'W CANCELLED': { text: 'Cancelled', isVoid: true },
}

export function statusOf({ type, Status, nResponseCode }: FundsTransaction): Status | undefined {
  const status = statuses[`${type ?? ''} ${Status}`]
  // The bank has not answered yet. The amount keeps the colour that goes with `Status`.
  return type === 'A' && nResponseCode === 3 ? { ...status, text: 'Pending', tone: 'waiting' } : status
}

const signColour = (row: FundsTransaction) => kindOf(row)?.colour

/** Only money that has moved, or will, has a colour. A transfer has no status. */
export const colourOf = (row: FundsTransaction) =>
  statusOf(row)?.isVoid || (!row.Status && row.type !== 'AL') ? 'color-text' : signColour(row)

/** A withdrawal that the gateway has described well enough to take it back. */
export type WholeTransaction = Known<TransactionRow, 'sProductId' | 'nAmount' | 'nTxnRefNo'>

export const canCancel = (row: TransactionRow): row is WholeTransaction =>
  row.type === 'W' &&
  row.Status === 'PENDING' &&
  row.bTodayTransDate &&
  knows(row, 'sProductId', 'nAmount', 'nTxnRefNo')

export const detailsOf = (row: FundsTransaction): { label: string; value: string; trend?: string }[] => [
  { label: 'Amount', value: signedAmountOf(row), trend: signColour(row) },
  { label: 'Transaction Type', value: kindOf(row)?.name ?? '-' },
  ...(row.type === 'AL'
    ? [
        { label: 'From Product', value: row.sFromProductName || '-' },
        { label: 'To Product', value: row.sProductName || '-' },
      ]
    : [{ label: 'Product', value: row.sProductName || '-' }]),
  { label: 'Transaction Reference', value: String(row.nTxnRefNo || '-') },
  { label: 'Bank Reference', value: row.sBankRefNo || '-' },
  { label: 'Bank', value: row.sBankName || '-' },
  { label: 'Date & Time', value: row.DispDateTime || '-' },
]
