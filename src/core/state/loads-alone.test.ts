import { expect, test, vi } from 'vitest'

/** Core and market know each other; whichever of their folders is loaded first must not trip over that. */
const folders = import.meta.glob(['../*/index.ts', '@/market/index.ts'])

test.each(Object.entries(folders))('%s can be the first to load', async (_, load) => {
  vi.resetModules()
  expect(Object.values((await load()) as object)).not.toContain(undefined)
})
