import { deflateSync, Inflate, inflateSync } from 'fflate'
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

// Reused: allocating for every frame would cost more than all the rest of the feed.
const buffer = new Uint8Array(128 * 1024)
const wideBuffer = new Uint16Array(buffer.length)

/** A body that inflates to more than this is damaged. */
const inflatedLimit = 4 * 1024 * 1024
/** Deflate expands up to a thousand times and one call can't be interrupted, so longer bodies go in steps. */
const longestInOneCall = 16 * 1024
const stepLength = 1024

/** The result is valid only until the next frame is inflated. */
function inflate(deflated: Uint8Array) {
  if (deflated.length > longestInOneCall) return inflateInSteps(deflated)
  try {
    const plain = inflateSync(deflated, { out: buffer })
    // A full buffer means that the output may have been truncated.
    if (plain.length < buffer.length) return plain
  } catch (error) {
    // An uncompressed block beyond the end of the buffer throws instead of being truncated.
    if (!(error instanceof RangeError)) throw error
  }
  return inflateInSteps(deflated)
}

function inflateInSteps(deflated: Uint8Array) {
  const parts: Uint8Array[] = []
  let length = 0
  const inflater = new Inflate((part) => {
    length += part.length
    if (length > inflatedLimit) throw new RangeError('The frame inflates beyond the limit.')
    parts.push(part)
  })
  for (let at = 0; at < deflated.length; at += stepLength)
    inflater.push(deflated.subarray(at, at + stepLength), at + stepLength >= deflated.length)
  return joined(parts)
}

const characters = new TextDecoder('utf-16le')

/** Each byte becomes a character: once widened they are UTF-16, and nothing reads that faster. */
function textOf(bytes: Uint8Array) {
  const wide = bytes.length > wideBuffer.length ? new Uint16Array(bytes.length) : wideBuffer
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

/** A frame that is still incomplete after this long, although bytes keep coming, has a wrong length in its header. */
const incompleteMilliseconds = 5000
/** The most that one gap between two arrivals counts: during a pause or a stall of the app, no bytes keep coming. */
const longestGap = 1000

/** Reassembles the frames of one connection, however the network has cut them. */
export class FrameReader {
  /** The start of the next frame is unknown. Frames have no marker to search for, so only a new connection helps. */
  isOutOfStep = false
  private rest: Uint8Array = noBytes
  /** For how long bytes have kept coming without completing the frame in `rest`. */
  private waited = 0
  private lastArrivalAt = 0

  /** Returns the bodies that these bytes complete, one character per byte. Nothing after a damaged frame is read. */
  read(arrived: Uint8Array): string[] {
    if (this.isOutOfStep) return []
    const continuesFrame = this.rest.length > 0
    const bytes = continuesFrame ? joined([this.rest, arrived]) : arrived
    this.rest = noBytes
    const bodies: string[] = []
    let at = 0
    while (at < bytes.length) {
      const start = at + headerLength
      const length = start <= bytes.length ? lengthAt(bytes, at + 1) : undefined
      if (length === 0) {
        this.isOutOfStep = true
        // The frame before a bad header may have been cut at the wrong place, so it is dropped too.
        return []
      }
      if (length === undefined || start + length > bytes.length) {
        this.rest = bytes.slice(at)
        const now = performance.now()
        const isSameFrame = continuesFrame && at === 0
        this.waited = isSameFrame ? this.waited + Math.min(now - this.lastArrivalAt, longestGap) : 0
        this.lastArrivalAt = now
        this.isOutOfStep = this.waited > incompleteMilliseconds
        break
      }
      const body = bytes.subarray(start, start + length)
      const plain = bytes[at] === compressed ? inflated(body) : body
      if (!plain) {
        this.isOutOfStep = true
        break
      }
      bodies.push(textOf(plain))
      at = start + length
    }
    return bodies
  }

  clear() {
    this.isOutOfStep = false
    this.rest = noBytes
  }
}

function joined(parts: Uint8Array[]) {
  const all = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let at = 0
  for (const part of parts) {
    all.set(part, at)
    at += part.length
  }
  return all
}
