/** Returns the entries of a list that are records. A single `null` would make everything that shows it fail to render. */
export function recordsOf<Row>(list: unknown) {
  const isRecord = (entry: unknown) => typeof entry === 'object' && entry !== null && !Array.isArray(entry)
  return (Array.isArray(list) ? list.filter(isRecord) : []) as Row[]
}
