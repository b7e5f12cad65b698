/**
 * Entries by key text. Whole-number keys come first, ascending, then the others as they were added: the order
 * of a plain object's own keys, which is what holds them. It has no prototype, so "constructor" is a key like
 * any other.
 */
export class Dictionary<T = unknown> {
  items: Record<string, T> = emptyItems()
  count = 0

  ContainsKey(key: string | number) {
    return key in this.items // unlike `hasOwn`, this is noticed by a view that shows the answer
  }

  Count() {
    return this.count
  }

  Add(key: string | number, value: T) {
    if (!this.ContainsKey(key)) this.count++
    this.items[key] = value
  }

  Remove(key: string | number): T | undefined {
    if (!this.ContainsKey(key)) return undefined
    const value = this.items[key]
    delete this.items[key]
    this.count--
    return value
  }

  /** The value, or null when there is none. */
  getItem(key: string | number): T | null {
    return this.items[key] ?? null
  }

  Keys() {
    return Object.keys(this.items)
  }

  Values() {
    return Object.values(this.items)
  }

  Clear() {
    this.items = emptyItems()
    this.count = 0
  }
}

const emptyItems = () => Object.create(null)
