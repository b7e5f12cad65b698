import { fromBase64, fromUtf8, toBase64, toUtf8 } from '@/core/crypto/bytes'

/**
 * Keeps a value unreadable in the phone's storage. The key is made on the phone at first use; the web view keeps
 * it and never hands out its bytes. Should the web view lose it, the value is gone: whoever it belonged to signs
 * in again.
 */
interface ProtectedValue {
  iv: string
  sealed: string
}

const cipher = { name: 'AES-GCM', length: 256 }

/** Null when this web view has no cryptography (a page over plain http): better nothing than clear text. */
export async function protect(value: unknown): Promise<ProtectedValue | null> {
  if (!globalThis.crypto?.subtle || value == null) return null
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const text = toUtf8(JSON.stringify(value))
  const sealed = await crypto.subtle.encrypt({ ...cipher, iv }, await key(), text)
  return { iv: toBase64(iv), sealed: toBase64(new Uint8Array(sealed)) }
}

export async function unprotect(value: unknown): Promise<unknown> {
  if (!isProtected(value)) return value
  try {
    const algorithm = { ...cipher, iv: fromBase64(value.iv) }
    const text = await crypto.subtle.decrypt(algorithm, await key(), fromBase64(value.sealed))
    return JSON.parse(fromUtf8(text))
  } catch {
    return null
  }
}

const isProtected = (value: unknown): value is ProtectedValue =>
  typeof value === 'object' && value !== null && 'iv' in value && 'sealed' in value

let pendingKey: Promise<CryptoKey> | undefined
const key = () => (pendingKey ??= loadKey())

async function loadKey() {
  const fresh = await crypto.subtle.generateKey(cipher, false, ['encrypt', 'decrypt'])
  try {
    const opening = indexedDB.open('zolt-keys', 1)
    opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
    const keys = (await answer(opening)).transaction('keys', 'readwrite').objectStore('keys')
    const kept = await answer<CryptoKey | undefined>(keys.get('storage'))
    if (!kept) await answer(keys.put(fresh, 'storage'))
    return kept ?? fresh
  } catch {
    return fresh // nowhere to keep it, as in unit tests: it lasts as long as this run
  }
}

const answer = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
