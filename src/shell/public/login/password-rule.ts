/**
 * True for a text of printable characters of at least two kinds: letters, digits, others. The login screens send no other
 * password, so no other may be chosen either.
 */
export const isMixed = (password: string) =>
  /^[!-~]+$/.test(password) && !/^(\d+|[a-z]+|[^a-z\d]+)$/i.test(password)
