/*
 * Runs the storage service against the platform storage beneath it. Most checks go in and out
 * through the service; where the stored form or the remaining keys matter, the tests read
 * `storage` directly, because the service would already have opened a protected value.
 */
import { beforeEach, expect, test } from 'vitest'
import { clsConstants } from '@/core/constants'
import { storage } from '@/platform/storage'
import { LocalStorageService as local } from '.'

// The tests share one storage, and some compare the full list of keys.
beforeEach(() => local.clearStorage())

test.each([['text'], [12.5], [true], [{ a: [1] }]])('%o comes back as what it was', async (value) => {
  await local.setItem('key', value)
  expect(await local.getItem('key')).toEqual(value)
})

test('records are kept as JSON text; nothing at all comes back as null', async () => {
  await local.setObject('record', { a: 1 })
  expect(await local.getItem('record')).toBe('{"a":1}')
  // Undefined is stored as null, which replaces the record written before.
  await local.setObject('record', undefined)
  expect(await local.getItem('record')).toBeNull()
  expect(await local.getItem('never written')).toBeNull()
})

test('keys are found by their beginning or by any part', async () => {
  const all = { PROFILE_PICTURE_A1: 'front', A1_PROFILE_PICTURE: 'back', other: 'kept' }
  const fill = () => Promise.all(Object.entries(all).map(([key, value]) => local.setItem(key, value)))
  await fill()
  expect(await local.getMatchKey('PROFILE_PICTURE')).toEqual(['front'])
  expect(await local.getMatchKey('nobody')).toEqual([])
  await local.removeMatchKey('PROFILE_PICTURE')
  // `A1_PROFILE_PICTURE` has the text only at its end, so removal by beginning spares it;
  // `removeSelectKey` below takes it as well.
  expect(await storage.keys()).toEqual(['A1_PROFILE_PICTURE', 'other'])
  await fill()
  await local.removeSelectKey('PROFILE_PICTURE')
  expect(await storage.keys()).toEqual(['other'])
})

test("the guest's record is never stored in clear text, whichever way it is written", async () => {
  const key = clsConstants.LOCAL_STORAGE_USER_DETAILS
  const guest = { guestMode: true, userId: '9800000000', access_token: 'secret-token' }
  const stored = async () => JSON.stringify(await storage.get(key))
  await local.setObject(key, guest)
  expect(await stored()).not.toContain('secret-token')
  expect(await local.getItem(key)).toBe(JSON.stringify(guest))
  await local.setItem(key, guest)
  expect(await stored()).not.toContain('secret-token')
  expect(await local.getItem(key)).toEqual(guest)
  // Only null and undefined are stored as null; an empty text is sealed like any other value and
  // comes back as "".
  await local.setItem(key, '')
  expect(await local.getItem(key)).toBe('')
})

test('a protected record that cannot be opened any more counts as missing; an older clear one is read', async () => {
  const key = clsConstants.LOCAL_STORAGE_USER_DETAILS
  // It has both fields of a protected value and an `iv` of 12 bytes, so it is taken for one;
  // decryption then fails and gives null.
  await storage.set(key, { iv: btoa('123456789012'), sealed: btoa('written with a key that is gone') })
  expect(await local.getItem(key)).toBeNull()
  // A plain text lacks those fields and is returned as it stands.
  await storage.set(key, '{"userId":"ZOLT01"}')
  expect(await local.getItem(key)).toBe('{"userId":"ZOLT01"}')
})
