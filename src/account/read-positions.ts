import { markRaw } from 'vue'
import { atMost } from '@/core/at-most'
import { isHttpFailure } from '@/core/http/http-failure'
import { g } from '@/core/state'
import { rowsFrom, TransactionService } from '@/services'
import { AccountData } from './account-data'
import { interopSettings, tradesOnBothExchanges } from './interoperability'
import { buildPositions, modeOf, type Lists, type Position } from './position'

/** All positions as read at one time. */
export interface Book {
  /** One row for each exchange. */
  ordinary: Lists
  /** The exchanges netted. Only with interoperability on. */
  interop?: Lists
}

/** The lists of the view that a position comes from. */
export const listsOf = ({ interopflag }: Position, book: Book) => (interopflag ? book.interop : book.ordinary)

/** Returns a position as it stands in a later load. */
export const findIn = (book: Book | undefined, position: Position) =>
  book && listsOf(position, book)?.[modeOf(position)].find(({ id }) => id === position.id)

/** Whether the broker nets positions across exchanges. False when its settings cannot be loaded. */
async function isInteropConfigured() {
  // The positions are read only afterwards: one that closes meanwhile must not be squared off again. Both have to come
  // within the 30 s of `send`.
  const settings = await atMost(20_000, interopSettings())
  return !!settings?.some((setting) => Number(setting.nInteropPreferredCCL) !== -1)
}

/**
 * Rejects unless every view can be read: one view alone would mix old and new quantities. A client of one exchange does
 * without the netted view if the gateway refuses it. A lost connection is no refusal: the positions that are shown from
 * that view would seem to be closed.
 */
async function readBook(reset: 'true' | 'false'): Promise<Book> {
  const withInterop = await isInteropConfigured()
  const read = async (view: 0 | 1) =>
    buildPositions(await rowsFrom(TransactionService.getNetPositionAll(view, reset)), view)
  const readNetted = () =>
    read(1).catch((error: unknown) => {
      const isLost = isHttpFailure(error) && !error.status
      if (isLost || tradesOnBothExchanges()) throw error
      return undefined
    })
  const [ordinary, interop] = await Promise.all([read(0), withInterop ? readNetted() : undefined])
  return markRaw({ ordinary, interop })
}

/** The client's net positions. */
export const positions = new AccountData<Book>({
  name: 'positions',
  subjects: ['positions'],
  request: () => readBook('true'),
  cached: async () => (g.User.interopSettingDetails ? readBook('false') : undefined),
  failure: 'Positions could not be loaded.',
})
