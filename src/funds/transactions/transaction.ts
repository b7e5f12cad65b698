import { readDate } from '@/core/common/read-date'
import type { FundsTransaction } from '@/services'
import { groupedAmount } from '@/market/money'

export type TransactionRow = FundsTransaction & {
  /** The row's place in the report: references are not unique across kinds of movement. */
  key: number
  bTodayTransDate: boolean
}

export const toRow = (row: FundsTransaction, key: number): TransactionRow => ({
  ...row,
  key,
  bTodayTransDate: readDate(row.DateTime)?.toDateString() === new Date().toDateString(),
})

const isCredit = ({ type }: FundsTransaction) => type === 'A' || type === 'AL'

const kindOf = ({ type }: FundsTransaction) =>
  type === 'A' ? 'Added' : type === 'AL' ? 'Transferred' : 'Withdrawal'

export const titleOf = (row: FundsTransaction) =>
  `${kindOf(row)} ${isCredit(row) ? 'to' : 'from'} ${row.sProductName}`

export const amountText = (row: FundsTransaction) =>
  `${row.type === 'W' ? '-' : '+'}\u00a0₹\u00a0${groupedAmount(row.nAmount)}`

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

export const statusOf = ({ type, Status }: FundsTransaction): Status | undefined =>
  statuses[`${type} ${Status}`]

const signColour = (row: FundsTransaction) => (isCredit(row) ? 'color-positive' : 'color-negative')

export const colourOf = (row: FundsTransaction) => (statusOf(row)?.isVoid ? 'color-text' : signColour(row))

export const canCancel = ({ type, Status, bTodayTransDate }: TransactionRow) =>
  type === 'W' && Status === 'PENDING' && bTodayTransDate

export const detailsOf = (row: FundsTransaction): { label: string; value: string; trend?: string }[] => [
  { label: 'Amount', value: amountText(row), trend: signColour(row) },
  { label: 'Transaction Type', value: kindOf(row) },
  ...(row.type === 'AL'
    ? [
        { label: 'From Product', value: row.sFromProductName },
        { label: 'To Product', value: row.sProductName },
      ]
    : [{ label: 'Product', value: row.sProductName }]),
  { label: 'Transaction Reference', value: String(row.nTxnRefNo ?? '-') },
  { label: 'Bank Reference', value: row.sBankRefNo || '-' },
  { label: 'Bank', value: row.sBankName || '-' },
  { label: 'Date & Time', value: row.DispDateTime },
]
