import type { clsUser } from '@/core/records'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import type { ApiResponse } from '@/services/gateway'
import { TransactionService } from '@/services/transaction'

/**
 * A part of the user record that holds for the whole session. The login loads it; it is asked for again only if that
 * failed. Undefined when it cannot be loaded.
 */
export async function loadOnce<Part extends keyof clsUser>(
  part: Part,
  request: () => Promise<ApiResponse<NonNullable<clsUser[Part]>>>,
) {
  const user = g.User
  if (!user[part]) {
    const reply = await safely('Account', part, undefined, request)
    // Several may have asked: a form that was filled by the first reply must not be filled again by the next.
    if (reply?.status === 'success' && reply.data) user[part] ??= reply.data
  }
  return user[part]
}

/** The sides, sizes and schedules that an equity SIP may have. */
export const equitySipSettings = () =>
  loadOnce('eqsipSettingDetails', () => TransactionService.getEQSIPSettingDetails())

/** The shares of which there are SIPs. */
export const equitySipScrips = () =>
  loadOnce('eqsipScripMaster', () => TransactionService.getEQSIPScripMaster())
