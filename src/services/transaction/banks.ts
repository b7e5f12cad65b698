import { g } from '@/core/state'
import { path } from '../gateway'
import type { BankAccount, BankChoice, BankRow, DefaultBank, UPIGatewayRow } from '../records'
import { get, post } from './calls'

/** The banks to pay from with the chosen banking option, or with "" the accounts for a withdrawal. */
export const getBankListForselectedProduct = <Option extends string>(
  productId: string,
  bankingOption: Option,
) =>
  get<Option extends '' ? BankAccount[] : BankChoice>(
    'getBankListForselectedProduct',
    path`v1/getBanksForSelectedProduct/${productId}/${bankingOption}`,
  )

export const getMappedBankList = (productId: string, bankId: string) =>
  get<BankRow[]>('getMappedBankList', path`v1/getMappedBanksList/${productId}/${bankId}`)

export const getUPIList = () => get<UPIGatewayRow[]>('getUPIList', 'v1/getUPIDetails')

export const getGatewayList = (productId: string) =>
  get<BankRow[]>('getGatewayList', path`v1/getGatewayDetails/${productId}`)

export const getBankAccList = () => get<BankAccount[]>('getBankAccList', 'v2/getBankAccList')

export const getDefaultBankDetails = (productId: string) =>
  get<DefaultBank[]>('getDefaultBankDetails', path`v1/getDefaultBankDetails/${productId}`)

export const getAllBankList = () => get<BankRow[]>('getAllBankList', path`${g.versionId}/banklist`)

export const getBrokerCode = (bankId: string) =>
  get<{ brokerCode: string }>('getBrokerCode', path`v1/getBrokerCode/${bankId}`)

export const validateUPIID = (check: object) =>
  post<{ valid?: boolean }>('validateUPIID', 'v1/validateUPI', check)
