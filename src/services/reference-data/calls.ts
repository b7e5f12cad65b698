import type { Kind } from '@/core/kinds'
import { g } from '@/core/state'
import { callsOf, readResult, unread } from '../gateway'

export const { get, post } = callsOf('nonTransactionService', () => g.Nontransactional)

/** For replies that carry their contents in `result`, which is read by its kind. */
export const getResult = <Result>(method: string, address: string, kind: Kind<Result>) =>
  readResult(get(method, g.LocalComId + address, unread), kind)
