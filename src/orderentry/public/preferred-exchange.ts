import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

const key = () => `${g.User.userId}_${c.LOCAL_STORAGE_DEFAULT_EXCHANGE}`

/** Returns the mapped segment id of the user's preferred exchange, or "". Keeps it in `g.User.defaultExchange`. */
export async function readPreferredExchange() {
  const user = g.User
  user.defaultExchange ||= String((await LocalStorageService.getItem<string | number>(key())) ?? '')
  return user.defaultExchange
}

/** Stores the preferred exchange by its mapped segment id; "" resets it. A failed write rejects and changes nothing. */
export async function writePreferredExchange(mappedSegment: number | string) {
  const [user, id] = [g.User, String(mappedSegment)]
  await (id ? LocalStorageService.setItem(key(), id) : LocalStorageService.remove(key()))
  user.defaultExchange = id
  g.pubsub.publish('KEBABMENUUPDATE')
}
