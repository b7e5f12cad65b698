/*
 * Pins down the envelope byte by byte: frames written by hand go through the reader, and the
 * writers' output is measured and unpacked.
 */
import { inflateRawSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { BadFrame, binaryFrames, bytesOf, readFrame, textFrames } from './frames'

const bytes = (hex: string) => Buffer.from(hex.replaceAll(' ', ''), 'hex')

// The letter "a", deflated by hand: 4B 04 00; its checksum is 00620062.
const letter = '05 3030303133 78DA 4B0400 62006200 00000000'

test('reads what an app sends', () => {
  expect(readFrame(bytes(letter))).toBe('a')
})

// The good body has 13 bytes, so 19 wrongly adds the six of the header and 09 omits the four
// zeros.
test.each([
  ['a plain body', letter.replace('05', '02')],
  ['a length that counts the header', letter.replace('3133', '3139')],
  ['a length without the zero bytes', letter.replace('3133', '3039')],
  ['the header of a ready-made library call', letter.replace('78DA', '789C')],
  ['a checksum with its highest byte first', letter.replace('62006200', '00620062')],
  ['no zero bytes at the end', letter.replace('3133', '3039').replace(' 00000000', '')],
])('refuses %s', (_, hex) => {
  expect(() => readFrame(bytes(hex))).toThrow(BadFrame)
})

test('text messages travel compressed, parted and ended by their signs', () => {
  const [frame = Buffer.alloc(0)] = textFrames(['66=x|64=1|', '66=y|64=2|'])
  expect(frame[0]).toBe(5)
  expect(Number(frame.toString('latin1', 1, 6))).toBe(frame.length - 6)
  // Skips six header bytes and two of zlib, and cuts off the four-byte checksum, leaving the raw
  // deflated data.
  expect(inflateRawSync(frame.subarray(8, -4)).toString('latin1')).toBe('66=x|64=1|\u000266=y|64=2|\u0000')
})

test('more than one frame can hold is spread over several', () => {
  const message = bytesOf('x'.repeat(40_000))
  const frames = binaryFrames([message, message, message], false)
  // Each message takes 40,006 bytes with its small header. Two make 80,012, plus 6 for the frame;
  // a third would pass the limit.
  expect(frames.map((frame) => frame.length)).toEqual([80_018, 40_012])
  expect(frames[0]?.toString('latin1', 6, 12)).toBe('\u000240000')
})
