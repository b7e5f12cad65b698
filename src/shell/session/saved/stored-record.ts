/** Returns a stored record, whether it was kept as JSON text or as an object. Returns undefined when unreadable. */
export function readRecord<T extends object>(value: unknown): T | undefined {
  try {
    const record: unknown = typeof value === 'string' ? JSON.parse(value) : value
    return record && typeof record === 'object' ? (record as T) : undefined
  } catch {
    return undefined
  }
}
