import { g } from '@/core/state'
import { rowsFrom, TransactionService } from '@/services'

/** The client's bank accounts, requested once per login. */
export async function linkedAccounts() {
  const { User } = g
  if (!User.BankAccList.length) User.BankAccList = await rowsFrom(TransactionService.getBankAccList())
  return User.BankAccList
}
