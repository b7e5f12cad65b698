import { LocalStorageService } from '@/core/storage'
import { report } from './gateway'
import { listsOf } from './watchlist-store'

/**
 * An owner's lists in the order in which this phone first saw them. The order is stored separately because neither
 * source keeps one: the mirror moves a replaced row to its end, and the gateway promises no order. Ids of missing
 * lists stay in it, since a list may only be waiting for the next sync. Like the user's default list, it is kept when
 * another user signs in.
 */
export async function listsInOrder(owner: string) {
  const key = `watchlistOrder_${owner}`
  try {
    const saved = (await LocalStorageService.getItem<string[]>(key)) ?? []
    const order = [...new Set([...saved, ...listsOf(owner).map(({ id }) => id)])]
    if (order.length > saved.length) await LocalStorageService.setItem(key, order)
    const place = (id: string) => (order.includes(id) ? order.indexOf(id) : order.length)
    return listsOf(owner).sort((a, b) => place(a.id) - place(b.id))
  } catch (error) {
    report('listsInOrder', error)
    return listsOf(owner)
  }
}
