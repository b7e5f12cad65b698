import { guarded, plugin } from './plugin'
import { onPhone } from './runtime'

/** Small values under text keys, kept across restarts. A value comes back as what it was: text, number, record … */
export interface KeyValueStore {
  /** The value under the key, or null. */
  get<T = unknown>(key: string): Promise<T | null>
  set(key: string, value: unknown): Promise<void>
  remove(key: string): Promise<void>
  keys(): Promise<string[]>
  clear(): Promise<void>
}

/** JSON keeps the types apart and makes reactive records plain. */
const toText = (value: unknown) => JSON.stringify(value ?? null)
// Every value is written by `toText`.
const fromText = <T>(text: string | null | undefined) => (text == null ? null : (JSON.parse(text) as T))

const preferences = () => import('@capacitor/preferences')

const phoneStore: KeyValueStore = {
  get: <T>(key: string) =>
    plugin(preferences, async ({ Preferences }) => fromText<T>((await Preferences.get({ key })).value)),
  set: (key, value) =>
    plugin(preferences, ({ Preferences }) => Preferences.set({ key, value: toText(value) })),
  remove: (key) => plugin(preferences, ({ Preferences }) => Preferences.remove({ key })),
  keys: () => plugin(preferences, async ({ Preferences }) => (await Preferences.keys()).keys),
  clear: () => plugin(preferences, ({ Preferences }) => Preferences.clear()),
}

/** What the browser keeps for the page's address, other things than the app's included: hence the prefix. */
const prefix = 'zolt.'
const browserStore = (box: Storage): KeyValueStore => {
  const keys = () =>
    Array.from({ length: box.length }, (_, i) => box.key(i) ?? '')
      .filter((key) => key.startsWith(prefix))
      .map((key) => key.slice(prefix.length))
  return {
    get: <T>(key: string) => guarded(() => fromText<T>(box.getItem(prefix + key))),
    set: (key, value) => guarded(() => box.setItem(prefix + key, toText(value))),
    remove: (key) => guarded(() => box.removeItem(prefix + key)),
    keys: () => guarded(keys),
    clear: () => guarded(() => keys().forEach((key) => box.removeItem(prefix + key))),
  }
}

/** For unit tests outside a browser. */
const memoryStore = (): KeyValueStore => {
  const values = new Map<string, string>()
  return {
    get: async <T>(key: string) => fromText<T>(values.get(key)),
    set: async (key, value) => void values.set(key, toText(value)),
    remove: async (key) => void values.delete(key),
    keys: async () => [...values.keys()],
    clear: async () => values.clear(),
  }
}

export const storage: KeyValueStore = onPhone
  ? phoneStore
  : typeof window === 'undefined'
    ? memoryStore()
    : browserStore(window.localStorage)
