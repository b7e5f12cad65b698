import { expect, test } from 'vitest'
import { h } from 'vue'
import { renderToString } from 'vue/server-renderer'
import ScripRow from './scrip-row.vue'

const zeros = { LTP: '0.00', NetChangeInRs: '0.00', PercNetChange: '(0.00)', LTPTrend: '' }

test.each([
  { hasQuote: false, zeroUntilQuoted: false, showsPrice: false },
  { hasQuote: false, zeroUntilQuoted: true, showsPrice: true },
  { hasQuote: true, zeroUntilQuoted: false, showsPrice: true },
])('price and change of a row: %o', async ({ hasQuote, zeroUntilQuoted, showsPrice }) => {
  const html = await renderToString(h(ScripRow, { tick: { ...zeros, hasQuote }, zeroUntilQuoted }))
  expect([html.includes('No price'), html.includes('z-fig')]).toEqual([!showsPrice, showsPrice])
})
