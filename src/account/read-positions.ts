import { markRaw } from 'vue'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import { buildPositions, modeOf, type Lists, type Position } from './position'

/** All positions as read at one time. */
export interface Book {
  /** One row for each exchange. */
  ordinary: Lists
  /** The exchanges netted. Only with interoperability on. */
  interop?: Lists
}

export const notRefreshedText = 'Positions could not be refreshed, so nothing was squared off.'

/** The lists of the view that a position comes from. */
export const listsOf = ({ interopflag }: Position, book: Book) => (interopflag ? book.interop : book.ordinary)

/** Returns a position as it stands in a later load. */
export const findIn = (book: Book | undefined, position: Position) =>
  book && listsOf(position, book)?.[modeOf(position)].find(({ id }) => id === position.id)

/** Whether the broker nets positions across exchanges. False when its settings cannot be loaded. */
export async function isInteropConfigured() {
  const user = g.User
  if (!user.interopSettingDetails) {
    const reply = await safely('NetPositions', 'isInteropConfigured', undefined, () =>
      TransactionService.getIntropConfiguration(),
    )
    if (reply?.status === 'success') user.interopSettingDetails = reply.data
  }
  return !!user.interopSettingDetails?.some((setting) => Number(setting.nInteropPreferredCCL) !== -1)
}

/** Returns nothing unless every view could be read: one view alone would mix old and new quantities. */
export function readPositions(withInterop: boolean, from: 'cache' | 'gateway') {
  async function read(view: 0 | 1) {
    const reply = await TransactionService.getNetPositionAll(view, from === 'cache' ? 'false' : 'true')
    return reply.status === 'success' ? buildPositions(reply.data ?? [], view) : undefined
  }
  return safely<Book | undefined>('NetPositions', 'readPositions', undefined, async () => {
    const [ordinary, interop] = await Promise.all([read(0), withInterop ? read(1) : undefined])
    return ordinary && (interop || !withInterop) ? markRaw({ ordinary, interop }) : undefined
  })
}
