import { safely } from '@/core/screen/guard'

/** Messages never fail outward: what goes wrong is reported under the operation's name, and nothing comes back. */
export const operation =
  <Given extends unknown[], Answer>(name: string, work: (...given: Given) => Answer | undefined) =>
  (...given: Given) =>
    safely<Answer | undefined>('clsParser', name, undefined, () => work(...given))

/** Reads a message into a new record, which comes back as far as it could be filled. */
export const reading =
  <Record>(name: string, create: () => Record, fill: (record: Record, message: string) => void) =>
  (message: string) => {
    const record = create()
    safely('clsParser', name, undefined, () => fill(record, message))
    return record
  }
