import { g } from '@/core/state'
import { callsOf, type ApiResponse } from '../gateway'

export const { get, post } = callsOf('nonTransactionService', () => g.Nontransactional)

/** For replies that carry their rows in `result`. */
export const getResult = <Result>(method: string, address: string) =>
  get(method, g.LocalComId + address) as Promise<ApiResponse & { result?: Result }>
