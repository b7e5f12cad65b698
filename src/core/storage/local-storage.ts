import { clsConstants } from '@/core/constants'
import { storage } from '@/platform/storage'
import { protect, unprotect } from './protected-value'

/** The guest's record holds a bearer token. Only here is it known that this key is protected. */
const isSecret = (key: string) => key === clsConstants.LOCAL_STORAGE_USER_DETAILS

/** The value comes back as what it is: text, number, true or false, or a record. */
export async function setItem(key: string, value: unknown) {
  await storage.set(key, isSecret(key) ? await protect(value) : value)
}

export async function setPromiseItem<T>(key: string, value: T) {
  await setItem(key, value)
  return value
}

/** Stores the JSON text of the value, which the reader parses. */
export function setObject(key: string, value: unknown) {
  return setItem(key, value == null ? null : JSON.stringify(value))
}

/** The value, or null when there is none. */
export async function getItem<T = unknown>(key: string): Promise<T | null> {
  const value = await storage.get(key)
  return (isSecret(key) ? await unprotect(value) : value) as T | null
}

export const remove = (key: string) => storage.remove(key)

export const clearStorage = () => storage.clear()

/** The values of all keys that begin with the text. */
export async function getMatchKey<T = unknown>(prefix: string) {
  const keys = await keysThat((key) => key.startsWith(prefix))
  const values = await Promise.all(keys.map((key) => getItem<T>(key)))
  return values.filter((value) => value !== null) // one may have been removed meanwhile
}

/** Removes every key that begins with the text. */
export async function removeMatchKey(prefix: string) {
  const keys = await keysThat((key) => key.startsWith(prefix))
  await Promise.all(keys.map(remove))
}

/** Removes every key that has the text anywhere in it. */
export async function removeSelectKey(text: string) {
  const keys = await keysThat((key) => key.includes(text))
  await Promise.all(keys.map(remove))
}

const keysThat = async (match: (key: string) => boolean) => (await storage.keys()).filter(match)
