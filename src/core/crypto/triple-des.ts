// Triple-DES (NIST SP 800-67) in ECB mode with PKCS#7 padding, for the few short texts that partner pages still
// want in this form. Written for the reader, bit by bit; the browser's own cryptography no longer offers it.

type Bits = number[]

const numbers = (text: string) => text.trim().split(/\s+/).map(Number)

const initialPermutation = numbers(`
  58 50 42 34 26 18 10 2 60 52 44 36 28 20 12 4 62 54 46 38 30 22 14 6 64 56 48 40 32 24 16 8
  57 49 41 33 25 17  9 1 59 51 43 35 27 19 11 3 61 53 45 37 29 21 13 5 63 55 47 39 31 23 15 7`)
const finalPermutation = initialPermutation.map((_, i) => initialPermutation.indexOf(i + 1) + 1)
const expansion = numbers(`
  32  1  2  3  4  5  4  5  6  7  8  9  8  9 10 11 12 13 12 13 14 15 16 17
  16 17 18 19 20 21 20 21 22 23 24 25 24 25 26 27 28 29 28 29 30 31 32  1`)
const roundPermutation = numbers(`
  16 7 20 21 29 12 28 17 1 15 23 26 5 18 31 10 2 8 24 14 32 27 3 9 19 13 30 6 22 11 4 25`)
const keyChoice = numbers(`
  57 49 41 33 25 17  9  1 58 50 42 34 26 18 10  2 59 51 43 35 27 19 11  3 60 52 44 36
  63 55 47 39 31 23 15  7 62 54 46 38 30 22 14  6 61 53 45 37 29 21 13  5 28 20 12  4`)
const roundKeyChoice = numbers(`
  14 17 11 24  1  5  3 28 15  6 21 10 23 19 12  4 26  8 16  7 27 20 13  2
  41 52 31 37 47 55 30 40 51 45 33 48 44 49 39 56 34 53 46 42 50 36 29 32`)
const keyShifts = [1, 1, 2, 2, 2, 2, 2, 2, 1, 2, 2, 2, 2, 2, 2, 1]

/** The eight substitution boxes: four rows of sixteen hexadecimal digits each. */
const boxes = [
  'e4d12fb83a6c5907 0f74e2d1a6cb9538 41e8d62bfc973a50 fc8249175b3ea06d',
  'f18e6b34972dc05a 3d47f28ec01a69b5 0e7ba4d158c6932f d8a13f42b67c05e9',
  'a09e63f51dc7b428 d709346a285ecbf1 d6498f30b12c5ae7 1ad069874fe3b52c',
  '7de3069a1285bc4f d8b56f03472c1ae9 a690cb7df13e5284 3f06a1d8945bc72e',
  '2c417ab6853fd0e9 eb2c47d150fa3986 421bad78f9c5630e b8c71e2d6f09a453',
  'c1af92680d34e75b af427c9561de0b38 9ef528c3704a1db6 432c95fabe17608d',
  '4b2ef08d3c975a61 d0b7491ae35c2f86 14bdc37eaf680592 6bd814a7950fe23c',
  'd2846fb1a93e50c7 1fd8a374c56b0e92 7b419ce206adf358 21e74a8dfc90356b',
].map((rows) => rows.split(' ').map((row) => Array.from(row, (digit) => parseInt(digit, 16))))

const permute = (bits: Bits, places: number[]) => places.map((place) => bits[place - 1]!)
const xor = (a: Bits, b: Bits) => a.map((bit, i) => bit ^ b[i]!)
const toBits = (bytes: Uint8Array) => Array.from(bytes).flatMap((byte) => bitsOf(byte, 8))
const bitsOf = (value: number, count: number) =>
  Array.from({ length: count }, (_, i) => (value >> (count - 1 - i)) & 1)
const toBytes = (bits: Bits) =>
  Uint8Array.from({ length: bits.length / 8 }, (_, i) =>
    bits.slice(i * 8, i * 8 + 8).reduce((byte, bit) => byte * 2 + bit, 0),
  )

function roundKeys(key: Uint8Array) {
  const chosen = permute(toBits(key), keyChoice)
  let left = chosen.slice(0, 28)
  let right = chosen.slice(28)
  return keyShifts.map((by) => {
    left = [...left.slice(by), ...left.slice(0, by)]
    right = [...right.slice(by), ...right.slice(0, by)]
    return permute([...left, ...right], roundKeyChoice)
  })
}

function substitute(bits: Bits) {
  return boxes.flatMap((box, i) => {
    const [a, b, c, d, e, f] = bits.slice(i * 6, i * 6 + 6) as [
      number,
      number,
      number,
      number,
      number,
      number,
    ]
    return bitsOf(box[a * 2 + f]![b * 8 + c * 4 + d * 2 + e]!, 4)
  })
}

/** One DES pass; the round keys in reverse order undo it. */
function des(block: Bits, keys: Bits[]) {
  const start = permute(block, initialPermutation)
  let left = start.slice(0, 32)
  let right = start.slice(32)
  for (const key of keys) {
    const mixed = permute(substitute(xor(permute(right, expansion), key)), roundPermutation)
    ;[left, right] = [right, xor(left, mixed)]
  }
  return permute([...right, ...left], finalPermutation)
}

function eachBlock(bytes: Uint8Array, passes: Bits[][]) {
  const result = new Uint8Array(bytes.length)
  for (let at = 0; at < bytes.length; at += 8) {
    result.set(toBytes(passes.reduce(des, toBits(bytes.subarray(at, at + 8)))), at)
  }
  return result
}

const threeKeys = (key: Uint8Array) => [0, 8, 16].map((at) => roundKeys(key.subarray(at, at + 8)))

/** `key` has 24 bytes. */
export function encryptTripleDes(key: Uint8Array, plain: Uint8Array) {
  const [first, second, third] = threeKeys(key) as [Bits[], Bits[], Bits[]]
  const padding = 8 - (plain.length % 8)
  const padded = new Uint8Array(plain.length + padding).fill(padding)
  padded.set(plain)
  return eachBlock(padded, [first, second.toReversed(), third])
}

export function decryptTripleDes(key: Uint8Array, cipher: Uint8Array) {
  const [first, second, third] = threeKeys(key) as [Bits[], Bits[], Bits[]]
  const padded = eachBlock(cipher, [third.toReversed(), second, first.toReversed()])
  const padding = padded.at(-1) ?? 0
  const isPadding =
    padding >= 1 && padding <= 8 && padded.subarray(-padding).every((byte) => byte === padding)
  if (cipher.length % 8 || !isPadding) throw new Error('This text was not encrypted with this key.')
  return padded.subarray(0, -padding)
}
