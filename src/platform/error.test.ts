import { expect, test } from 'vitest'
import { PlatformError } from './error'

test.each([
  [new DOMException('The quota has been exceeded.', 'QuotaExceededError'), 'full'],
  [{ code: 'UNIMPLEMENTED', message: '"Device" plugin is not implemented on android' }, 'missing'],
  [{ code: 1, message: 'User denied Geolocation' }, 'refused'],
  [new Error('Share canceled'), 'aborted'],
  ['in selectSQL cursor no such table: t', 'failed'],
  [undefined, 'failed'],
])('%o is of the kind %s', (cause, kind) => {
  expect(PlatformError.from(cause).kind).toBe(kind)
})
