/** The rows whose name contains the text, in any letter case and in their own order. A blank text matches nothing. */
export function matching<T>(rows: readonly T[], text: string, nameOf: (row: T) => string | null | undefined) {
  const wanted = text.trim().toUpperCase()
  return wanted ? rows.filter((row) => nameOf(row)?.toUpperCase().includes(wanted)) : []
}
