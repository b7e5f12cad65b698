/** A record from the phone's storage, kept as JSON text or as it is. One that can't be read counts as none. */
export function readRecord<T extends object>(value: unknown): T | undefined {
  try {
    const record: unknown = typeof value === 'string' ? JSON.parse(value) : value
    return record && typeof record === 'object' ? (record as T) : undefined
  } catch {
    return undefined
  }
}
