import { flag, maybe, record, rows, text, type Kind } from '@/core/kinds'
import { g } from '@/core/state'
import { path } from '../gateway'
import type { BankAccount, BankRow } from '../records'
import { bank, bankAccount } from '../records/funds'
import { lists } from '../records/shapes'
import { get, post } from './calls'

const banks = { data: rows(bank) }
const accounts = { data: rows(bankAccount) }

type Banks<Option> = Option extends '' ? BankAccount[] : BankRow[][]

/**
 * With the chosen banking option the banks to pay from, followed by a list whose first row has the default; with ""
 * the accounts for a withdrawal.
 */
export const getBankListForselectedProduct = <Option extends string>(
  productId: string,
  bankingOption: Option,
) =>
  get('getBankListForselectedProduct', path`v1/getBanksForSelectedProduct/${productId}/${bankingOption}`, {
    data: (bankingOption ? lists(bank) : accounts.data) as Kind<Banks<Option>>,
  })

export const getMappedBankList = (productId: string, bankId: string) =>
  get('getMappedBankList', path`v1/getMappedBanksList/${productId}/${bankId}`, banks)

export const getUPIList = () => get('getUPIList', 'v1/getUPIDetails', banks)

export const getGatewayList = (productId: string) =>
  get('getGatewayList', path`v1/getGatewayDetails/${productId}`, banks)

export const getBankAccList = () => get('getBankAccList', 'v2/getBankAccList', accounts)

export const getDefaultBankDetails = (productId: string) =>
  get('getDefaultBankDetails', path`v1/getDefaultBankDetails/${productId}`, accounts)

export const getAllBankList = () => get('getAllBankList', path`${g.versionId}/banklist`, banks)

export const getBrokerCode = (bankId: string) =>
  get('getBrokerCode', path`v1/getBrokerCode/${bankId}`, { data: record({ brokerCode: text }) })

/** Without `valid` the accepted request itself says that the id is. */
export const validateUPIID = (check: object) =>
  post('validateUPIID', 'v1/validateUPI', check, { data: record({ valid: maybe(flag) }) })
