/** Phones that can't be updated any more have web views without these. They do what the standard says. */
const missingOfArrays = {
  at<T>(this: T[], index: number) {
    const place = Math.trunc(index) || 0
    return this[place < 0 ? this.length + place : place]
  },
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

const missingOfObject = {
  hasOwn: (record: object, name: PropertyKey) => Object.prototype.hasOwnProperty.call(record, name),
}

function complete(target: object, missing: object) {
  for (const [name, value] of Object.entries(missing))
    if (!(name in target)) Object.defineProperty(target, name, { value, writable: true, configurable: true })
}
complete(Array.prototype, missingOfArrays)
complete(String.prototype, { at: missingOfArrays.at })
complete(Object, missingOfObject)

export {}
