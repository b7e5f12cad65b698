/*
 * Keeps named lists of mutual-fund schemes in memory, each with an owner and a running number as
 * its id; a reset empties them and puts back the one list that belongs to nobody.
 */
import { schemes, type Scheme } from '../corporate/schemes'

/** The mutual-fund counterpart of a watchlist. */
export interface FundList {
  id: string
  /** Empty for lists that everybody sees. */
  owner: string
  name: string
  schemes: Scheme[]
}

const lists = new Map<string, FundList>()
let count = 0

export const fundLists = {
  add(owner: string, name: string, content: Scheme[]): FundList {
    const list = { id: String(++count), owner, name, schemes: content }
    lists.set(list.id, list)
    return list
  },
  of: (owner: string): FundList[] => [...lists.values()].filter((list) => list.owner === owner),
  find: (id: string): FundList | undefined => lists.get(id),
  remove: (id: string): boolean => lists.delete(id),
  // The count restarts before the add, so TOP FUNDS gets id "1" every time.
  reset(): void {
    lists.clear()
    count = 0
    fundLists.add(
      '',
      'TOP FUNDS',
      schemes.filter(({ option, type }) => option === 'G' && type === 'EQUITY').slice(0, 6),
    )
  },
}
