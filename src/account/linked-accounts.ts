import { g } from '@/core/state'
import { rowsFrom, TransactionService, type BankAccount } from '@/services'

/** The client's bank accounts, requested once per login. */
export async function linkedAccounts() {
  const { User } = g
  if (!User.BankAccList.length) User.BankAccList = await rowsFrom(TransactionService.getBankAccList())
  return User.BankAccList
}

/** Two banks may use the same account number. */
export const accountKey = ({ sBankId, sAccountNo }: BankAccount) => `${sBankId}|${sAccountNo}`
