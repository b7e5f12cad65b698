import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { TransactionService } from '@/services/transaction'
import { loadOnce } from './loaded-once'

/** Without this a client has nothing that could be netted. */
export const tradesOnBothExchanges = () =>
  [c.C_V_NSE_CASH, c.C_V_BSE_CASH].every((segment) => CommonMethods.isLoginAllowed(segment))

/** How the broker nets positions and sales across exchanges. */
export const interopSettings = () =>
  loadOnce('interopSettingDetails', () => TransactionService.getIntropConfiguration())
