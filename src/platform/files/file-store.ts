/** Whole files under their names: in IndexedDB, or in memory where there is none (unit tests). */
export interface FileStore {
  read(name: string): Promise<Uint8Array<ArrayBuffer> | undefined>
  write(name: string, bytes: Uint8Array): Promise<void>
  has(name: string): Promise<boolean>
  remove(name: string): Promise<void>
}

/** Each box keeps its own files. */
export const fileStore = (box: string): FileStore =>
  typeof indexedDB === 'undefined' ? memoryFiles() : browserFiles(box)

function memoryFiles(): FileStore {
  const files = new Map<string, Uint8Array<ArrayBuffer>>()
  return {
    read: async (name) => files.get(name),
    write: async (name, bytes) => void files.set(name, new Uint8Array(bytes)),
    has: async (name) => files.has(name),
    remove: async (name) => void files.delete(name),
  }
}

const store = 'files'

function browserFiles(box: string): FileStore {
  const opened = new Promise<IDBDatabase>((resolve, reject) => {
    const asked = indexedDB.open(`zolt-${box}`, 1)
    asked.onupgradeneeded = () => asked.result.createObjectStore(store)
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error)
  })
  // Whoever uses a file hears of a failure; until then nobody does.
  opened.catch(() => undefined)
  const work = async <T>(mode: IDBTransactionMode, use: (files: IDBObjectStore) => IDBRequest<T>) => {
    const transaction = (await opened).transaction(store, mode)
    return new Promise<T>((resolve, reject) => {
      const request = use(transaction.objectStore(store))
      transaction.oncomplete = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
    })
  }
  return {
    read: (name) =>
      work('readonly', (files): IDBRequest<Uint8Array<ArrayBuffer> | undefined> => files.get(name)),
    write: async (name, bytes) => void (await work('readwrite', (files) => files.put(bytes, name))),
    has: async (name) => (await work('readonly', (files) => files.count(name))) > 0,
    remove: (name) => work('readwrite', (files) => files.delete(name)),
  }
}
