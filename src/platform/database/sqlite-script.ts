/** What a semicolon may hide in, the semicolon itself, and the words that open and close a trigger's body. */
const pieces =
  /'(?:[^']|'')*'|"(?:[^"]|"")*"|`[^`]*`|\[[^\]]*\]|--[^\n]*|\/\*[\s\S]*?\*\/|;|\b(?:BEGIN|CASE|END)\b/gi
const trigger = /^\s*CREATE\s+(?:TEMP\s+|TEMPORARY\s+)?TRIGGER\b/i

/** Cuts a text of several SQL statements into its statements, comments left out. */
export function statementsOf(script: string): string[] {
  const statements: string[] = []
  let statement = ''
  let depth = 0
  let at = 0
  const finish = () => {
    if (statement.trim() !== '') statements.push(statement.trim())
    statement = ''
    depth = 0
  }
  for (const { 0: piece, index } of script.matchAll(pieces)) {
    statement += script.slice(at, index)
    at = index + piece.length
    if (piece === ';' && depth === 0) {
      finish()
      continue
    }
    if (piece.startsWith('--') || piece.startsWith('/*')) {
      statement += ' '
      continue
    }
    if (trigger.test(statement)) {
      if (/^(BEGIN|CASE)$/i.test(piece)) depth++
      if (/^END$/i.test(piece)) depth--
    }
    statement += piece
  }
  statement += script.slice(at)
  finish()
  return statements
}
