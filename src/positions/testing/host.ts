import { afterEach, beforeEach, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { make, Screen } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { TransactionService, type NetPositionRow } from '@/services'
import { NetPositions, type PositionsHost } from '../public/net-positions'
import { signIn, withOverall } from './positions'

// A screen with positions and a gateway behind it, new for each test of the file that imports this.

class HostPage extends Screen {}

/** What the gateway returns for the two views. An error makes the request fail. */
export const gateway = { ordinary: [] as NetPositionRow[] | Error, interop: [] as NetPositionRow[] | Error }

export const reads = vi.spyOn(TransactionService, 'getNetPositionAll')
export const toasts = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
vi.spyOn(console, 'error').mockImplementation(() => {})

export const pass = (milliseconds = 100) => vi.advanceTimersByTimeAsync(milliseconds)

const pages: HostPage[] = []

export function host(options: Partial<PositionsHost> = {}) {
  const page = make(HostPage)
  pages.push(page)
  const positions = new NetPositions(page, { host: 'portfolio', ...options })
  page.lifespan.enter()
  return { page, positions }
}

/** Opens a screen on these rows. With `interop` rows, interoperability is on. */
export async function opened(
  rows: NetPositionRow[] | { ordinary: NetPositionRow[]; interop: NetPositionRow[] },
  options: Partial<PositionsHost> = {},
) {
  Object.assign(gateway, Array.isArray(rows) ? { ordinary: rows } : rows)
  if (!Array.isArray(rows)) g.User.interopSettingDetails = [{ nInteropPreferredCCL: 1 }]
  const { positions } = host(options)
  await positions.getNetPositionData()
  return positions
}

beforeEach(async () => {
  await LocalStorageService.setObject(c.LOCAL_STORAGE_PORTFOLIO_FILTER, [])
  vi.useFakeTimers()
  vi.clearAllMocks()
  signIn()
  Object.assign(gateway, { ordinary: [], interop: [] })
  reads.mockImplementation(async (view, reset) => {
    const data = view ? gateway.interop : gateway.ordinary
    if (reset === 'false') return {}
    if (data instanceof Error) throw data
    return { status: 'success', data: withOverall(data) }
  })
})

afterEach(async () => {
  for (const page of pages.splice(0)) page.lifespan.finish()
  await vi.runOnlyPendingTimersAsync()
  vi.useRealTimers()
})
