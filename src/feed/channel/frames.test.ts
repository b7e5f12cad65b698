/*
 * These tests fix the wire format in both directions: what `frameOf` writes for the server, and
 * what `FrameReader` makes of frames that arrive cut, joined, damaged or very large. Most cases
 * pass frames from the fake server through `read`, which stands for one connection, and compare
 * the bodies that come out. The message tests go one step further and split those bodies with
 * `messagesOf`.
 */
import { randomBytes } from 'node:crypto'
import { constants, deflateRawSync, inflateRawSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { binaryBody, binaryTouchline, compressedFrame, plainFrame } from '../testing/fake-server'
import { frameOf, FrameReader } from './frames'
import { messagesOf } from './message-texts'

/**
 * Each call has its own reader, since a damaged frame leaves a reader out of step for good.
 * Several parts stand for several arrivals on one connection.
 */
const read = (...parts: Uint8Array[]) => {
  const reader = new FrameReader()
  return parts.flatMap((part) => reader.read(part))
}

test('a request goes out as the server wants it', () => {
  const frame = frameOf('abc')
  expect(Buffer.from(frame.subarray(0, 8)).toString('latin1')).toMatch(/^\x05000\d\d\x78\xda$/)
  const length = Number(Buffer.from(frame.subarray(1, 6)).toString())
  expect(frame).toHaveLength(6 + length)
  // Adler-32 of "abc" is 0x024d0127: lowest byte first, then four zeros.
  expect([...frame.subarray(-8)]).toEqual([0x27, 0x01, 0x4d, 0x02, 0, 0, 0, 0])
  // Raw deflate starts behind six header bytes and the two bytes 78 da, and ends before the
  // checksum and the four zeros.
  expect(inflateRawSync(frame.subarray(8, -8)).toString()).toBe('abc')
  expect(frameOf('abc', true)).toHaveLength(frame.length - 4)
  // One byte for a character, and a long text.
  const long = 'ÿ|64=105|é'.repeat(9999)
  expect(inflateRawSync(frameOf(long).subarray(8, -8)).toString('latin1')).toBe(long)
})

const frames = Buffer.concat([compressedFrame('first'), plainFrame('second|\xff'), compressedFrame('third')])

// Pieces of one byte cut even the header apart, while the last size delivers all three frames in a
// single arrival.
test.each([1, 2, 3, 7, 20, frames.length])('frames come through in pieces of %i bytes', (size) => {
  const pieces = Array.from({ length: Math.ceil(frames.length / size) }, (_, at) =>
    frames.subarray(at * size, (at + 1) * size),
  )
  expect(read(...pieces)).toEqual(['first', 'second|\xff', 'third'])
})

// Adler-32 of "abc", highest byte first, as the server sends it.
const right = [0x02, 0x4d, 0x01, 0x27]
// The checksum is read as a signed number and compared only when it is above 0, so four zeros and
// 0x82000001, which is negative, both pass. A mismatch loses "next" too, because the reader stops
// there.
test.each([
  ['right', right, ['abc', 'next']],
  ['none', [0, 0, 0, 0], ['abc', 'next']],
  ['wrong', [0x02, 0x4d, 0x01, 0x28], []],
  ['in our own byte order', [...right].reverse(), []],
  ['with the top bit, which is not checked', [0x82, 0, 0, 1], ['abc', 'next']],
])('checksum: %s', (_, checksum, bodies) => {
  expect(read(Buffer.concat([compressedFrame('abc', checksum), plainFrame('next')]))).toEqual(bodies)
})

// A bad header discards even "before", which the same call had already read; a bad body keeps it.
// The 5 MB body is small enough to try in one call first, the 30 MB one goes straight to steps,
// and both exceed the limit of 4 MiB.
test.each([
  ['a bad header', Buffer.from('\x0500000', 'latin1'), []],
  ['a bad body', Buffer.from('\x0500009\x78\xdaxxxxxxx', 'latin1'), ['before']],
  ['a short body that inflates to 5 MB', compressedFrame('A'.repeat(5e6)), ['before']],
  ['a long body that inflates to 30 MB', compressedFrame('A'.repeat(30e6)), ['before']],
])('after %s nothing more is read until the reader is cleared', (_, damaged, bodies) => {
  const reader = new FrameReader()
  const read = reader.read(Buffer.concat([plainFrame('before'), damaged, plainFrame('lost')]))
  expect(read.map((body) => body.slice(0, 10))).toEqual(bodies)
  expect([reader.read(plainFrame('lost')), reader.isOutOfStep]).toEqual([[], true])
  reader.clear()
  expect(reader.read(plainFrame('kept'))).toEqual(['kept'])
})

const messages = (body: string) => read(plainFrame(body)).flatMap(messagesOf)

test('text messages end at the zero, binary ones at their length', () => {
  expect(messages('A\x02B\x02\x02\x00more\x02')).toEqual(['A', 'B'])
  // These values contain the bytes 0x02, 0x00 and 0x7c, which would end a message, a body or a
  // field in text. Splitting at them would cut the quotes.
  const quotes = [
    binaryTouchline({ token: 0x0200, last: 0x7c0002, indicative: 0x7c000000 }),
    binaryTouchline({}),
  ]
  expect(messages(binaryBody(...quotes))).toEqual(quotes)
  expect(messages(`${binaryBody(quotes[0]!)}100000`)).toEqual([quotes[0]])
})

// The short bodies share one buffer, so each text must be decoded before the next frame overwrites
// it. The 300,003 characters outgrow that buffer.
test('frames of any size keep their own bytes', () => {
  const bodies = ['first', 'x'.repeat(300_000) + 'end', randomBytes(60_000).toString('hex'), 'last']
  expect(read(Buffer.concat(bodies.map((body) => compressedFrame(body))))).toEqual(bodies)
})

test.each([
  ['short', 'x'.repeat(300_000)],
  ['long', randomBytes(30_000).toString('hex')],
])('a %s body that was flushed and has bytes after its last block is not damaged', (_, text) => {
  // A sync flush leaves out the final block, so the deflated "end" supplies it. The last four of
  // the 2000 zeros are read as an absent checksum; the others reach the inflater as surplus input.
  const flushed = deflateRawSync(text, { finishFlush: constants.Z_SYNC_FLUSH })
  const body = Buffer.concat([Buffer.from([0x78, 0xda]), flushed, deflateRawSync('end'), Buffer.alloc(2000)])
  const header = Buffer.from(`\x05${String(body.length).padStart(5, '0')}`)
  expect(read(header, body)).toEqual([`${text}end`])
})
