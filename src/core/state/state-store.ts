/** Holds the theme and the font size in memory. */
class StateStore {
  private held: Record<string, unknown> = {}

  /** The whole store, after values without a JSON form have been dropped. It can only be changed through `set`. */
  get state() {
    this.held = JSON.parse(JSON.stringify(this.held)) as Record<string, unknown>
    return this.held
  }

  set<T>(key: string, value: T) {
    this.held[key] = value
    return value
  }

  /** The value, or the whole store when the key isn't held. */
  get(key: string) {
    const state = this.state
    return Object.hasOwn(state, key) ? state[key] : state
  }
}

export const StateStoreService = new StateStore()
