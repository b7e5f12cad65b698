import { expect, test } from 'vitest'
import { clsConstants } from '.'
import * as feedTags from './feed/feed-tags'
import * as messageCodes from './feed/message-codes'
import * as mappedSegments from './market/mapped-segments'
import * as segments from './market/segments'
import * as storageKeys from './storage-keys'

const repeated = (values: unknown[]) => values.filter((value, at) => values.indexOf(value) !== at)

test('segments are told apart in either numbering', () => {
  expect(repeated(Object.values(segments))).toEqual([])
  expect(repeated(Object.values(mappedSegments))).toEqual([])
})

test('a set of segments fits into a 32-bit mask', () => {
  const { C_V_MAPPED_ADX_CASH, C_V_MAPPED_DFM_CASH, ...inMasks } = mappedSegments
  for (const id of Object.values(inMasks)) expect(id & -id).toBe(id)
  expect(C_V_MAPPED_ADX_CASH).not.toBe(C_V_MAPPED_DFM_CASH)
})

test('a feed message is read as what it is', () => {
  expect(repeated(Object.values(messageCodes).map(String))).toEqual([])

  // A tag may have a text and a number of the same name, and nobody else its value.
  const names = new Map<string, string>()
  for (const [name, tag] of Object.entries(feedTags)) {
    const field = name.replace(/^C_[SV]_TAG_/, '')
    expect(names.get(String(tag)) ?? field).toBe(field)
    names.set(String(tag), field)
  }
  expect([...names.keys()]).not.toContain('50')
})

test('clearing one storage key by its text spares the others', () => {
  const keys = Object.values(storageKeys)
  for (const key of keys) expect(keys.filter((other) => other.includes(key))).toEqual([key])
})

test('input lengths that start-up sets are seen by everybody', () => {
  clsConstants.setInputLengths({ mpin: 6, minPassword: 10, password: 16 })
  expect([clsConstants.MPIN_LENGTH, clsConstants.MIN_PASSWORD_LENGTH, clsConstants.PASSWORD_LENGTH]).toEqual([
    6, 10, 16,
  ])
})
