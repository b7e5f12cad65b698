import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

type Key = 'UPIID' | 'UPI_PAYMENT_GATEWAY' | 'LAST_FUNDS_ADD' | 'OPEN_CHECKOUT'

const ownKey = (key: Key) => `${key}_${g.User.userId}`

/** The user's stored value, or "". Older versions stored it without the user id; that key goes once the new one exists. */
export async function recall(key: Key) {
  const own = await LocalStorageService.getItem<string | number>(ownKey(key))
  if (own != null) await LocalStorageService.remove(key)
  return String(own ?? (await LocalStorageService.getItem<string | number>(key)) ?? '')
}

export const remember = (key: Key, value: string) => LocalStorageService.setItem(ownKey(key), value)

export const forget = (key: Key) => LocalStorageService.remove(ownKey(key))
