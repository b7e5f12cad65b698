import { expect, test } from 'vitest'
import { h } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { ListItem } from '../lists/list-item'
import ScripRow from './scrip-row.vue'

const zeros = { LTP: '0.00', NetChangeInRs: '0.00', PercNetChange: '(0.00)', LTPTrend: '' }

test.each([true, false])('a row shows a price only once it has a quote: %s', async (hasQuote) => {
  const html = await renderToString(h(ScripRow, { tick: { ...zeros, hasQuote } }))
  expect([html.includes('No price'), html.includes('z-fig')]).toEqual([!hasQuote, hasQuote])
})

test.each([true, false])('a row is tinted only while it can be seen: %s', async (isSeen) => {
  const draw = () => h(ScripRow, { tick: { ...zeros, BGChangeCSS: 'uptrend-bg' } })
  const item = h(ListItem, { item: 0, index: 0, draw, measure: () => {}, canBeSeen: () => isSeen })
  expect((await renderToString(item)).includes('uptrend-bg')).toBe(isSeen)
})
