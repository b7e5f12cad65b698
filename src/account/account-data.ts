import { reactive, toRaw, watch } from 'vue'
import { logError } from '@/core/log'
import type { clsUser } from '@/core/records'
import { safely } from '@/core/screen/guard'
import type { Lifespan } from '@/core/screen/lifespan'
import { g } from '@/core/state'
import { failed, loading, ready, type Loaded } from '@/ui/components/states/loaded'
import { changesOf, type Subject } from './changes'

interface State<T> {
  loaded: Loaded<T>
  /** The changes that `loaded` knows of; undefined before the first read. */
  seen?: number
  /** Numbers the requests. */
  sent: number
  /** The request whose answer is in `loaded`. */
  answered: number
  reading?: { seen: number; reply: Promise<T | undefined> }
}

interface Source<T> {
  /** For the log. */
  name: string
  /** What makes it out of date. */
  subjects: readonly Subject[]
  /** Rejects on a failure and on a refusal. Large lists come as `markRaw`. */
  request: () => Promise<T>
  /** From the reply cache, to be shown until the first answer. It sends nothing. */
  cached?: () => Promise<T | undefined>
  /** Runs when the data has become the latest, for members of `g` that others read. */
  keep?: (value: T) => void
  failure: string
}

/** Data of the account that all screens share. It belongs to `g.User`, so the next user starts without it. */
export class AccountData<T> {
  private readonly states = new WeakMap<clsUser, State<T>>()

  constructor(private readonly source: Source<T>) {}

  private get state() {
    const user = toRaw(g.User)
    const known = this.states.get(user)
    if (known) return known
    const state = reactive({ loaded: loading<T>(), sent: 0, answered: 0 }) as State<T>
    this.states.set(user, state)
    return state
  }

  /** Reactive: a view that shows it follows every read, whoever asked for it. */
  get loaded(): Loaded<T> {
    return this.state.loaded
  }

  /** Reads it from the gateway, always. The latest request wins. Undefined when it could not be read. */
  read(): Promise<T | undefined> {
    const { state } = this
    const seen = changesOf(this.source.subjects)
    const reply = this.request(state, seen)
    state.reading = { seen, reply }
    return reply
  }

  /** Reads it only if something has changed since the last read. Undefined when it could not be read. */
  async current(): Promise<T | undefined> {
    const { loaded, seen, reading } = this.state
    const now = changesOf(this.source.subjects)
    if (reading?.seen === now) return reading.reply
    return loaded.state === 'ready' && seen === now ? loaded.data : this.read()
  }

  private async showCached(state: State<T>) {
    const data = await this.source.cached?.().catch(() => undefined)
    if (data !== undefined && state.loaded.state !== 'ready') state.loaded = { ...state.loaded, data }
  }

  private async request(state: State<T>, seen: number) {
    const { name, request, keep, failure } = this.source
    const user = toRaw(g.User)
    const number = ++state.sent
    if (state.loaded.state !== 'ready') state.loaded = loading(state.loaded)
    if (!state.loaded.data) void this.showCached(state)
    try {
      const value = await request()
      if (toRaw(g.User) !== user) return undefined
      if (number < state.answered) return state.loaded.data
      Object.assign(state, { loaded: ready(value), seen, answered: number })
      keep?.(value)
      return value
    } catch (error) {
      logError('AccountData', name, error)
      if (number > state.answered) state.loaded = failed(failure, state.loaded)()
      return undefined
    } finally {
      if (number === state.sent) state.reading = undefined
    }
  }
}

/**
 * Returns a function that a screen calls when it loads. From then on until the screen is left, `show` gets what is known
 * and whatever is read later, also by others: a form that reads the positions before it sends, for example.
 */
export function following<T>(
  owner: { lifespan: Lifespan },
  data: AccountData<T>,
  show: (loaded: Loaded<T>) => unknown,
) {
  let isFollowing = false
  const run = (loaded: Loaded<T>) => safely('AccountData', 'following', undefined, () => show(loaded))
  return () => {
    if (isFollowing) return
    owner.lifespan.begin(() => {
      isFollowing = true
      const stop = watch(() => data.loaded, run, { immediate: true, flush: 'sync' })
      return () => {
        isFollowing = false
        stop()
      }
    })
  }
}
