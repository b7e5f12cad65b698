import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { isRefused } from '@/services/gateway'
import { TransactionService } from '@/services/transaction'

/**
 * The account without which no sale can be authorised. The reply to the login need not name it; it is then asked for,
 * and again if that failed.
 */
export async function depositoryAccount() {
  const user = g.User
  if (!user.DPDetails[0]?.sDepository) {
    const reply = await safely('Account', 'depositoryAccount', undefined, () =>
      TransactionService.getDPDetails(),
    )
    if (!isRefused(reply) && reply?.data) user.DPDetails = reply.data
  }
  return user.DPDetails[0]
}
