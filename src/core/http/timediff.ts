import type { CacheEntry } from '@/core/records'

const milliseconds: Record<string, number> = { s: 1000, m: 60_000, h: 3_600_000, d: 86_400_000 }

/** True while a cached reply may still be used. One from the future is of unknown age: the clock has been set back. */
export function timediff(entry: Pick<CacheEntry, 'cachedTime' | 'ttl' | 'unit'>) {
  const age = Date.now() - new Date(entry.cachedTime).getTime()
  return age >= 0 && age / (milliseconds[entry.unit] ?? NaN) <= Number(entry.ttl)
}
