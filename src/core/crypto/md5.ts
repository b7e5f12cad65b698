// MD5 (RFC 1321). The browser's own cryptography leaves it out; here it only turns a key text into a DES key.

const shifts = [
  [7, 12, 17, 22],
  [5, 9, 14, 20],
  [4, 11, 16, 23],
  [6, 10, 15, 21],
]
const sines = Array.from({ length: 64 }, (_, i) => Math.floor(Math.abs(Math.sin(i + 1)) * 2 ** 32))

/** One step's mix of the three words, and which word of the block it takes. */
const rounds: ((b: number, c: number, d: number, i: number) => [mix: number, word: number])[] = [
  (b, c, d, i) => [(b & c) | (~b & d), i],
  (b, c, d, i) => [(b & d) | (c & ~d), (5 * i + 1) % 16],
  (b, c, d, i) => [b ^ c ^ d, (3 * i + 5) % 16],
  (b, c, d, i) => [c ^ (b | ~d), (7 * i) % 16],
]

const rotate = (value: number, by: number) => (value << by) | (value >>> (32 - by))

export function md5(message: Uint8Array) {
  const padded = new Uint8Array((((message.length + 8) >> 6) + 1) * 64)
  padded.set(message)
  padded[message.length] = 0x80
  const view = new DataView(padded.buffer)
  view.setBigUint64(padded.length - 8, BigInt(message.length) * 8n, true)

  const state = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476] as [number, number, number, number]
  for (let block = 0; block < padded.length; block += 64) {
    let [a, b, c, d] = state
    for (let i = 0; i < 64; i++) {
      const round = i >> 4
      const [mix, word] = rounds[round]!(b, c, d, i)
      const sum = (a + mix + sines[i]! + view.getUint32(block + word * 4, true)) | 0
      ;[a, b, c, d] = [d, (b + rotate(sum, shifts[round]![i % 4]!)) | 0, b, c]
    }
    state[0] += a
    state[1] += b
    state[2] += c
    state[3] += d
  }

  const digest = new DataView(new ArrayBuffer(16))
  state.forEach((word, i) => digest.setUint32(i * 4, word, true))
  return new Uint8Array(digest.buffer)
}
