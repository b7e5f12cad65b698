/*
 * Checks that createMultileg either opens the builder or shows a refusal, but not both, depending
 * on the cart setting and the chain's segment.
 */
import { expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import * as stack from '@/ui/stack'
import { ChainBrowser } from './chain-browser'

// Only `go` is replaced, so that its calls are counted and no screen opens.
vi.mock('@/ui/stack', async (original) => ({ ...(await original<typeof stack>()), go: vi.fn() }))

test.each([
  ['ON', c.C_V_MAPPED_NSE_DERIVATIVES, true],
  ['ON', c.C_V_MAPPED_BSE_DERIVATIVES, true],
  ['ON', c.C_V_MAPPED_NSX_DERIVATIVES, false],
  ['ON', c.C_V_MAPPED_MCX_DERIVATIVES, false],
  ['OFF', c.C_V_MAPPED_MCX_DERIVATIVES, true],
])('with carts %s, the builder opens for options of segment %i: %s', (carts, segment, opens) => {
  g.dConfigMaster.Add('APP_DERIVATIVE_CART', carts)
  const said = vi
    .spyOn(toastservice, 'showAtBottom')
    .mockReset()
    .mockImplementation(() => {})
  // One mock serves the whole table: without the reset a row would also count the calls of earlier
  // rows.
  vi.mocked(stack.go).mockReset()
  const source = { symbol: 'X', segment, expiries: ['27JUN2024'] }
  make(ChainBrowser, { props: { source } }).createMultileg(source)
  expect([vi.mocked(stack.go).mock.calls.length, said.mock.calls.length]).toEqual(opens ? [1, 0] : [0, 1])
})
