import { g } from '@/core/state'
import { callsOf, readList, type Contents, type Reset } from '../gateway'

const prefix = () => g.Transactional

export const { get, post, put, remove } = callsOf('TransactionService', prefix)

/** One of the lists that are drawn from the kept reply first. */
export const list = <Row, Metadata>(
  path: string,
  reset: Reset | undefined,
  contents: Contents<Row[], Metadata>,
) => readList(prefix() + path, reset, contents)
