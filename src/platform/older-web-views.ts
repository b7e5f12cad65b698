/** Phones that can't be updated any more have web views without these. They do what the standard says. */
const missing = {
  toSorted<T>(this: T[], compare?: (a: T, b: T) => number) {
    return [...this].sort(compare)
  },
  toReversed<T>(this: T[]) {
    return [...this].reverse()
  },
  toSpliced<T>(this: T[], ...change: Parameters<T[]['splice']>) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  findLast<T>(this: T[], fits: (value: T, index: number, list: T[]) => unknown) {
    for (let at = this.length - 1; at >= 0; at--) if (fits(this[at]!, at, this)) return this[at]
    return undefined
  },
}

for (const [name, value] of Object.entries(missing))
  if (!(name in Array.prototype))
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })

export {}
