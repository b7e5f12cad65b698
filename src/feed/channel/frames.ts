import { deflateSync, inflateSync } from 'fflate'
import { adler32 } from './checksum'

// A frame is a byte for its kind, five digits for the length of its body, and the body. The server puts several into
// one message of the socket, or one into several.

const headerLength = 6
const compressed = 5
const longest = 99999
const noBytes = new Uint8Array()

/** The text's characters as one byte each. */
function bytesOf(text: string) {
  const bytes = new Uint8Array(text.length)
  for (let i = 0; i < text.length; i++) bytes[i] = text.charCodeAt(i)
  return bytes
}

/**
 * A frame for the server: always compressed, its checksum with the lowest byte first (no zlib call writes it so),
 * and four zero bytes behind it, except on an interactive channel.
 */
export function frameOf(text: string, isInteractive = false) {
  const plain = bytesOf(text)
  const deflated = deflateSync(plain, { level: 6 })
  const length = 2 + deflated.length + 4 + (isInteractive ? 0 : 4)
  if (length > longest) throw new RangeError(`A request of ${length} bytes is too long to be sent.`)
  const frame = new Uint8Array(headerLength + length)
  frame[0] = compressed
  frame.set(bytesOf(String(length).padStart(5, '0')), 1)
  frame.set([0x78, 0xda], headerLength)
  frame.set(deflated, headerLength + 2)
  new DataView(frame.buffer).setInt32(headerLength + 2 + deflated.length, adler32(plain), true)
  return frame
}

// New memory for every frame would cost more than all the rest of the feed: the inflater alone takes 128 kB.
const room = new Uint8Array(128 * 1024)
const wideRoom = new Uint16Array(room.length)

/** What it answers holds until the next frame is inflated. */
function inflate(deflated: Uint8Array) {
  const plain = inflateSync(deflated, { out: room })
  // What doesn't fit is cut off without a word.
  return plain.length < room.length ? plain : inflateSync(deflated)
}

const characters = new TextDecoder('utf-16le')

/** Each byte becomes a character: once widened they are UTF-16, and nothing reads that faster. */
function textOf(bytes: Uint8Array) {
  const wide = bytes.length > wideRoom.length ? new Uint16Array(bytes.length) : wideRoom
  wide.set(bytes)
  return characters.decode(wide.subarray(0, bytes.length))
}

/** The plain bytes of a body, or nothing when it is damaged. */
function inflated(body: Uint8Array) {
  if (body.length < 6) return undefined
  const end = body.length - 4
  try {
    const plain = inflate(body.subarray(2, end))
    if (plain.length === 0 && body.length > 6) return undefined
    // The server's checksum has its highest byte first, unlike ours, and isn't always there.
    const sent = new DataView(body.buffer, body.byteOffset).getInt32(end)
    return sent > 0 && sent !== adler32(plain) ? undefined : plain
  } catch {
    return undefined
  }
}

/** The five digits of a header; 0 when there is no positive number. */
function lengthAt(bytes: Uint8Array, start: number) {
  let length = 0
  for (let i = start; i < start + 5; i++) {
    const digit = bytes[i]! - 48
    if (!(digit >= 0 && digit <= 9)) return 0
    length = length * 10 + digit
  }
  return length
}

/** Puts the frames of one connection together again, however the network has cut them. */
export class FrameReader {
  private rest: Uint8Array = noBytes

  /** The bodies that these bytes complete, a character for each byte. Damaged frames take what came after them along. */
  read(arrived: Uint8Array): string[] {
    const bytes = this.rest.length ? joined(this.rest, arrived) : arrived
    this.rest = noBytes
    const bodies: string[] = []
    let at = 0
    while (at < bytes.length) {
      const start = at + headerLength
      const length = start <= bytes.length ? lengthAt(bytes, at + 1) : undefined
      // Without a length nothing here can be trusted, not even the frames before it.
      if (length === 0) return []
      if (length === undefined || start + length > bytes.length) {
        this.rest = bytes.slice(at)
        break
      }
      const body = bytes.subarray(start, start + length)
      const plain = bytes[at] === compressed ? inflated(body) : body
      if (!plain) break
      bodies.push(textOf(plain))
      at = start + length
    }
    return bodies
  }

  clear() {
    this.rest = noBytes
  }
}

function joined(first: Uint8Array, second: Uint8Array) {
  const both = new Uint8Array(first.length + second.length)
  both.set(first)
  both.set(second, first.length)
  return both
}
