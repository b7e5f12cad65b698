/** Edits of generated files. What they look for is missing when a file was changed or comes from another version. */
export function replaceOnce(text: string, what: string | RegExp, by: string) {
  if (text.search(what) < 0) throw new Error(`It has no ${String(what)}`)
  return text.replace(what, by)
}

/** Inserts lines in front of the line that holds the first `anchor`. */
export function insertBefore(text: string, anchor: string, indent: string, lines: string[]) {
  const at = text.indexOf(anchor)
  if (at < 0) throw new Error(`It has no ${anchor}`)
  const end = text.lastIndexOf('\n', at)
  return text.slice(0, end) + lines.map((line) => `\n${indent}${line}`).join('') + text.slice(end)
}
