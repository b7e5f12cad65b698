/** Whether a text says nothing else than another one does: words of it may be missing, or be dashes. */
export const saysNoMore = (text: string, whole: string) => {
  const words = new Set(whole.split(/[\s/]+/))
  return text.split(/[\s/]+/).every((word) => !word || /^[₹(]*[–-]+\)?$/.test(word) || words.has(word))
}
