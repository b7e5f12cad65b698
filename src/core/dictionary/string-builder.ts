type Part = string | number | boolean | null | undefined

/** Collects pieces of text and joins them at the end. */
export class StringBuilder {
  strings: string[] = []

  Append(value: Part) {
    const text = String(value ?? '')
    if (text) this.strings.push(text)
  }

  /** Begins a new line, except on an empty builder. */
  appendLine(value: Part) {
    if (!this.isEmpty()) this.strings.push('\r\n')
    this.Append(value)
  }

  isEmpty() {
    return this.strings.length === 0
  }

  toString() {
    return this.strings.join('')
  }
}
