/** Where the browser keeps whole database files: IndexedDB, or memory where there is none (unit tests). */
export interface DatabaseFiles {
  read(name: string): Promise<Uint8Array | undefined>
  write(name: string, bytes: Uint8Array): Promise<void>
  has(name: string): Promise<boolean>
}

export function memoryFiles(): DatabaseFiles {
  const files = new Map<string, Uint8Array>()
  return {
    read: async (name) => files.get(name),
    write: async (name, bytes) => void files.set(name, bytes),
    has: async (name) => files.has(name),
  }
}

const store = 'files'

export function browserFiles(): DatabaseFiles {
  const opened = new Promise<IDBDatabase>((resolve, reject) => {
    const asked = indexedDB.open('zolt-databases', 1)
    asked.onupgradeneeded = () => asked.result.createObjectStore(store)
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error)
  })
  const work = async <T>(mode: IDBTransactionMode, use: (files: IDBObjectStore) => IDBRequest<T>) => {
    const transaction = (await opened).transaction(store, mode)
    return new Promise<T>((resolve, reject) => {
      const request = use(transaction.objectStore(store))
      transaction.oncomplete = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
    })
  }
  return {
    read: (name) => work('readonly', (files): IDBRequest<Uint8Array | undefined> => files.get(name)),
    write: async (name, bytes) => void (await work('readwrite', (files) => files.put(bytes, name))),
    has: async (name) => (await work('readonly', (files) => files.count(name))) > 0,
  }
}
