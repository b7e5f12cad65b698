import type { Fact } from '@/account/send'
import { CommonMethods } from '@/core/common'
import { HttpService } from '@/core/http'

/** The notice to show while adding ("FA") or withdrawing ("FW") is switched off, else undefined. */
export async function downtimeNotice(mode: 'FA' | 'FW') {
  const { IsDownTime, PGDowntimeMsg } = await CommonMethods.GetPGDownTime(HttpService, mode)
  return IsDownTime ? PGDowntimeMsg || 'This service is not available at the moment.' : undefined
}

/**
 * It has not been switched off since the form was opened, perhaps hours ago. A setting that can't be read holds nothing
 * back, as when the form opens.
 */
export const stillOn = (mode: 'FA' | 'FW'): Fact => ({
  recheck: async () => (await downtimeNotice(mode).catch(() => undefined)) ?? '',
})
