import { deflateSync, inflateRawSync } from 'node:zlib'

/**
 * The envelope of the broadcast socket: a kind byte, the body's length in five digits, the body. Each side compresses
 * in its own way; this file writes what the server sends and reads what the app sends.
 */
const HEADER = 6
const PLAIN = 2
const COMPRESSED = 5
const LONGEST_BODY = 99_999
const CHECKSUM_BASE = 65_521

export class BadFrame extends Error {}

/** One character is one byte. */
export const bytesOf = (text: string): Buffer => Buffer.from(text, 'latin1')

function header(kind: number, length: number): Buffer {
  if (length > LONGEST_BODY) throw new BadFrame(`A body of ${length} bytes does not fit into a frame`)
  return bytesOf(String.fromCharCode(kind) + String(length).padStart(5, '0'))
}

function writeFrame(body: Buffer, compressed = true): Buffer {
  const sent = compressed ? deflateSync(body, { level: 1 }) : body
  return Buffer.concat([header(compressed ? COMPRESSED : PLAIN, sent.length), sent])
}

export function adler32(bytes: Uint8Array): number {
  let low = 1
  let high = 0
  for (const byte of bytes) {
    low = (low + byte) % CHECKSUM_BASE
    high = (high + low) % CHECKSUM_BASE
  }
  return ((high << 16) | low) >>> 0
}

/**
 * The request text of one frame from the app. Nothing is forgiven here: what a real server would not understand must
 * not pass with this one.
 */
export function readFrame(frame: Buffer): string {
  if (frame[0] !== COMPRESSED) throw new BadFrame(`Kind byte ${frame[0]} instead of ${COMPRESSED}`)
  const digits = frame.toString('latin1', 1, HEADER)
  if (!/^\d{5}$/.test(digits)) throw new BadFrame(`"${digits}" is no length`)
  const body = frame.subarray(HEADER)
  if (Number(digits) !== body.length)
    throw new BadFrame(`The length says ${Number(digits)} bytes, the body has ${body.length}`)
  if (body[0] !== 0x78 || body[1] !== 0xda) throw new BadFrame('The body does not begin with 78 DA')
  if (body.length < 10 || body.readUInt32BE(body.length - 4) !== 0)
    throw new BadFrame('The body does not end in four zero bytes')
  const text = inflate(body.subarray(2, -8))
  const checksum = body.readUInt32LE(body.length - 8)
  if (checksum !== adler32(text))
    throw new BadFrame('The checksum is wrong, or its bytes are in the wrong order')
  return text.toString('latin1')
}

function inflate(deflated: Buffer): Buffer {
  try {
    return inflateRawSync(deflated, { maxOutputLength: 1_000_000 })
  } catch (error) {
    throw new BadFrame(`The body cannot be inflated: ${String(error)}`)
  }
}

const BETWEEN_MESSAGES = '\u0002'
const AFTER_MESSAGES = '\u0000'

/** Frames that carry these text messages, as few as the length field allows. */
export const textFrames = (messages: readonly string[], compressed?: boolean): Buffer[] =>
  packed(messages.map(bytesOf), 1).map((group) =>
    writeFrame(
      bytesOf(group.map((bytes) => bytes.toString('latin1')).join(BETWEEN_MESSAGES) + AFTER_MESSAGES),
      compressed,
    ),
  )

/** Binary messages have a small header of their own in place of a separator. */
export const binaryFrames = (messages: readonly Buffer[], compressed?: boolean): Buffer[] =>
  packed(messages, HEADER).map((group) =>
    writeFrame(
      Buffer.concat(group.flatMap((message) => [header(PLAIN, message.length), message])),
      compressed,
    ),
  )

/** Groups whose bodies stay well below the longest length that five digits can say. */
function packed(messages: readonly Buffer[], extra: number): Buffer[][] {
  const groups: Buffer[][] = []
  let size = Infinity
  for (const message of messages) {
    if (size + message.length + extra > LONGEST_BODY - 1000) {
      groups.push([])
      size = 0
    }
    groups.at(-1)?.push(message)
    size += message.length + extra
  }
  return groups
}
