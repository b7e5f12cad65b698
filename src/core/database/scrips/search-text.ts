/** The words of a text as the index knows them: letters and digits only, so that nothing in it is an operator. */
const wordsOf = (text: string) =>
  text
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()
    .toLowerCase()

/** What the index is asked for: every word, of the last one the beginning. "" when there is nothing to look for. */
export function indexQuery(text: string) {
  const words = wordsOf(text)
  return words && `${words}*`
}
