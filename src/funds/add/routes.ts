import { g } from '@/core/state'
import { rowsFrom, TransactionService, type BankRow } from '@/services'

// The lists behind the choice of a payment's route. Each rejects when it can't be loaded.

/** A way to pay: a mapped bank in net banking, a UPI gateway, or a gateway of another mode. */
export interface Route {
  id: string
  name: string
  /** "1": the payment must name the bank account. */
  nBlockThirdParty: string
}

const toRoutes = (rows: readonly BankRow[], idField: 'sBankId' | 'sMappedBankId' | 'sMasterBankId') =>
  rows
    .filter((row) => row[idField])
    .map((row): Route => {
      const id = row[idField]
      return { id, name: row.sMappedBankName || id, nBlockThirdParty: row.nBlockThirdParty }
    })

/** Requested once per login, for all products. */
export async function getUPIDetails() {
  const { User } = g
  if (g.UPIGatewayList.length) return
  const rows = await rowsFrom(TransactionService.getUPIList())
  if (User === g.User) g.UPIGatewayList = rows
}

/** Empty until `getUPIDetails` has loaded them. */
export const upiGatewaysOf = (productId: string | undefined) =>
  toRoutes(
    g.UPIGatewayList.filter(({ sProductId }) => sProductId === productId),
    'sMappedBankId',
  )

/** Kept for the login, unless the list is empty. */
export async function getMappedBankList(productId: string, bankId: string) {
  const { mappedlist } = g.User
  const key = `${productId}_${bankId}`
  const rows =
    mappedlist.getItem(key) ?? (await rowsFrom(TransactionService.getMappedBankList(productId, bankId)))
  if (rows.length) mappedlist.Add(key, rows)
  return toRoutes(rows, 'sBankId')
}

export const getGatewayDetails = async (productId: string) =>
  toRoutes(await rowsFrom(TransactionService.getGatewayList(productId)), 'sMasterBankId')

export interface Bank {
  id: string
  name: string
  /** Known only for the default bank. */
  accNo: string
  isDefault: boolean
}

/** The banks from which the product takes net-banking payments. */
export async function getBankList(productId: string): Promise<Bank[]> {
  const { status, data } = await TransactionService.getBankListForselectedProduct(productId, 'NB')
  if (status !== 'success') throw new Error('The list of banks was refused')
  const [defaultId, defaultAccNo = ''] = data?.[1]?.[0]?.PGDefaultBank.split('|') ?? []
  return (data?.[0] ?? []).map(({ sMasterBankId: id, sBankName }) => ({
    id,
    name: sBankName || id,
    accNo: id === defaultId ? defaultAccNo : '',
    isDefault: id === defaultId,
  }))
}

/** The names of all banks that take transfers; requested once per login. */
export async function getAllBankList() {
  const { User } = g
  if (!User.AllBankList.length) User.AllBankList = await rowsFrom(TransactionService.getAllBankList())
  return User.AllBankList.map(({ sBankName, sBankId }) => sBankName || sBankId)
}
