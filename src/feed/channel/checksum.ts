/** So many bytes can be added up before the sums need cutting. */
const run = 3800

/** Adler-32, as a signed number. */
export function adler32(bytes: Uint8Array) {
  let [a, b] = [1, 0]
  for (let start = 0; start < bytes.length; start += run) {
    const end = Math.min(start + run, bytes.length)
    for (let i = start; i < end; i++) b += a += bytes[i]!
    a %= 65521
    b %= 65521
  }
  return (b << 16) | a
}
