import { expect, test } from 'vitest'
import { h } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { ListItem } from '../lists/list-item'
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

test.each([true, false])('a row is tinted only while it can be seen: %s', async (isSeen) => {
  const draw = () => h(ScripRow, { tick: { ...zeros, BGChangeCSS: 'uptrend-bg' } })
  const item = h(ListItem, { item: 0, index: 0, draw, measure: () => {}, canBeSeen: () => isSeen })
  expect((await renderToString(item)).includes('uptrend-bg')).toBe(isSeen)
})
