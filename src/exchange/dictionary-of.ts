/*
 * Fills a new Dictionary with the given pairs, added in their order.
 */
import { Dictionary } from '@/core/dictionary'

export function dictionaryOf<T>(entries: readonly (readonly [key: number | string, value: T])[]) {
  const dictionary = new Dictionary<T>()
  for (const [key, value] of entries) dictionary.Add(key, value)
  return dictionary
}
