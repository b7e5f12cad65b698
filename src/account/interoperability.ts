import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { TransactionService } from '@/services/transaction'

/** Without this a client has nothing that could be netted. */
export const tradesOnBothExchanges = () =>
  [c.C_V_NSE_CASH, c.C_V_BSE_CASH].every((segment) => CommonMethods.isLoginAllowed(segment))

/**
 * How the broker nets positions and sales across exchanges. The login loads it; it is asked for again only if that
 * failed. Undefined when it cannot be loaded.
 */
export async function interopSettings() {
  const user = g.User
  if (!user.interopSettingDetails) {
    const reply = await safely('Account', 'interopSettings', undefined, () =>
      TransactionService.getIntropConfiguration(),
    )
    if (reply?.status === 'success') user.interopSettingDetails = reply.data
  }
  return user.interopSettingDetails
}
