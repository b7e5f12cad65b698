import { vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { TransactionService, type BankAccount, type LimitLine, type ProductFundsRow } from '@/services'
import { bankAccount } from '@/services/records/funds'

export const success = (data: unknown = [], more = {}) => ({ status: 'success', data, ...more }) as never
export const refusal = (message: string) => ({ status: 'error', message }) as never
/** The request left the phone, and no response came. */
export const lostReply = { status: 0, msg: 'lost', error: undefined }
export const httpRefusal = (message: string) => ({ status: 400, msg: '', error: { message } })

/** What the session itself says of a request that came after its end. */
export const sessionEnded = 'Your last request was not carried out, because your session had expired.'

/** A response that arrives when the test says so. */
export function slowReply() {
  let arrive!: (reply: unknown) => void
  const promise = new Promise<unknown>((resolve) => (arrive = resolve))
  return { promise, arrive }
}

export const line = (
  sDescription: string,
  nTotal: string,
  nTrading = nTotal,
  sDisplayLable = '',
): LimitLine => ({
  sDescription,
  sDisplayLable,
  nTotal,
  nTrading,
})

export const product = (
  id: string,
  balanceAmount: string,
  periodicities: string[] = [],
): ProductFundsRow => ({
  sProductId: id,
  sProductName: `Product ${id}`,
  balanceAmount,
  bDefaultProd: id === '1' ? 1 : 0,
  periodicities,
})

export const account = (sAccountNo: string, fields: Partial<BankAccount> = {}) =>
  bankAccount({ sBankId: 'B1', sAccountNo, nProductCode: 0, bWithdrawAllowed: true, ...fields })

export const configure = (key: string, value: string | object) =>
  g.dConfigMaster.Add(key, typeof value === 'string' ? value : JSON.stringify(value))

export const downAllDay = {
  PG_DOWNTIME_WHEN: 'ALL_DAYS',
  PG_DOWNTIME_1: '00:00-23:59',
  PG_DOWNTIME_MESSAGE: 'Closed {0}',
}

/** Starts a test with a new user who has two products and one bank account. Returns the spies. */
export function fakeFunds() {
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  localStorage.clear()
  g.User = Object.assign(new clsUser(), { userId: 'U1' })
  g.UPIGatewayList = []
  g.dConfigMaster.Clear()
  g.dMsgMaster.Clear()

  const toasts: string[] = []
  for (const name of ['showAtBottom', 'showAtMiddle', 'showWithButton'] as const)
    vi.spyOn(toastservice, name).mockImplementation((text: string) => void toasts.push(text))
  const fake = <Name extends keyof typeof TransactionService>(name: Name, data?: unknown) =>
    vi
      .spyOn(TransactionService as Record<string, (...args: unknown[]) => Promise<unknown>>, name as string)
      .mockResolvedValue(success(data))
  return {
    toasts,
    fake,
    products: fake('getProductWiseBalanceInfo', [product('2', '500.00'), product('1', '1000.30')]),
    periodicities: fake('getPeridiocityWiseBalanceInfo'),
    accounts: fake('getBankAccList', [account('1111')]),
    report: fake('recentTransaction'),
  }
}
