import { deflateRawSync, inflateRawSync } from 'node:zlib'

// The other end of the feed, for tests. It knows the protocol by itself and shares no code with the feed.

const bytes = (text: string) => Buffer.from(text, 'latin1')
const digits = (length: number) => String(length).padStart(5, '0')

export const plainFrame = (body: string) => Buffer.concat([bytes(`\x02${digits(body.length)}`), bytes(body)])

/** Without a checksum its place holds zeros, as with this server. */
export function compressedFrame(body: string, checksum: number[] = [0, 0, 0, 0]) {
  const packed = Buffer.concat([bytes('\x78\xda'), deflateRawSync(bytes(body)), Buffer.from(checksum)])
  return Buffer.concat([bytes(`\x05${digits(packed.length)}`), packed])
}

/** A frame of binary touchlines, each with its length in front. */
export const binaryBody = (...messages: string[]) =>
  messages.map((message) => `1${digits(message.length)}${message}`).join('')

export interface BinaryQuote {
  segment?: number
  token?: number
  updated?: number
  traded?: number
  last?: number
  bidQuantity?: number
  bid?: number
  offerQuantity?: number
  offer?: number
  open?: number
  high?: number
  low?: number
  close?: number
  locator?: number
  substitute?: number
  indicative?: number
}
const order = [
  'segment',
  'token',
  'updated',
  'traded',
  'last',
  'bidQuantity',
  'bid',
  'offerQuantity',
  'offer',
  'open',
  'high',
  'low',
  'close',
  'locator',
  'substitute',
  'indicative',
] as const

export function binaryTouchline(quote: BinaryQuote, length = 64) {
  const body = Buffer.alloc(64)
  order.forEach((name, at) => body.writeInt32LE((quote[name] ?? 0) | 0, at * 4))
  return `66=2025-06-27 091503|64=203|50=${body.subarray(0, length).toString('latin1')}`
}

/** The text of a frame that the app has sent. */
function sentText(frame: Uint8Array) {
  const end = frame.length - 8 // checksum and four zeros
  return inflateRawSync(frame.subarray(8, end)).toString('latin1')
}

/** Takes the place of the browser's web socket; the test is the server. */
export class FakeSocket {
  static readonly CONNECTING = 0
  static readonly OPEN = 1
  static readonly CLOSING = 2
  static readonly CLOSED = 3
  static all: FakeSocket[] = []
  static get last() {
    return FakeSocket.all.at(-1)!
  }

  readyState = FakeSocket.CONNECTING
  binaryType = 'blob'
  sent: string[] = []
  onopen: (() => void) | null = null
  onmessage: ((event: { data: unknown }) => void) | null = null
  onerror: (() => void) | null = null
  onclose: (() => void) | null = null

  constructor(readonly url: string) {
    if (!url.startsWith('ws')) throw new SyntaxError('This is no address of a web socket.')
    FakeSocket.all.push(this)
  }

  send(frame: Uint8Array) {
    this.sent.push(sentText(frame))
  }

  close() {
    this.readyState = FakeSocket.CLOSING
  }

  open() {
    this.readyState = FakeSocket.OPEN
    this.onopen?.()
  }

  receive(...frames: Uint8Array[]) {
    const data = Uint8Array.from(Buffer.concat(frames)).buffer
    this.onmessage?.({ data })
  }

  /** A text frame with these messages. */
  say(...messages: string[]) {
    this.receive(compressedFrame(messages.join('\x02')))
  }

  fail() {
    this.readyState = FakeSocket.CLOSED
    this.onerror?.()
    this.onclose?.()
  }

  end() {
    this.readyState = FakeSocket.CLOSED
    this.onclose?.()
  }
}
