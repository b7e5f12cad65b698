import { expectTypeOf, test } from 'vitest'
import type { ParamsOf } from '.'

// These assertions fail in the type check, not when the test runs.
test('a move needs the parameters of every screen that its name may stand for', () => {
  expectTypeOf<[]>().toExtend<ParamsOf<'watchlist' | 'transaction'>>()
  expectTypeOf<[{ updateScrip: true }]>().toExtend<ParamsOf<'watchlist'>>()

  expectTypeOf<[]>().not.toExtend<ParamsOf<'watchlistfilter'>>()
  expectTypeOf<[]>().not.toExtend<ParamsOf<'watchlist' | 'watchlistfilter'>>()
  expectTypeOf<[{ updateScrip: true }]>().not.toExtend<ParamsOf<'transaction'>>()
  expectTypeOf<[{ updateScrip: true }]>().not.toExtend<ParamsOf<'watchlist' | 'transaction'>>()
})
