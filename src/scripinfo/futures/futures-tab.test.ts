/*
 * Checks which futures are listed for a scrip and how the tab loads them and takes their prices.
 * The database call is replaced by a spy that answers with a fixed set of rows, so filtering,
 * sorting and the choice of instrument run for real. The tab tests drive `onCreate` and `shown` as
 * a screen would, and read the price requests off the message bus.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { SqliteService, type ScripRow } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { onBse, onNse, scrip } from '../testing/sample-scrips'
import { futuresOf } from './futures-of'
import { FuturesTab } from './futures-tab'

const getScrips = vi.spyOn(SqliteService, 'getScrips')
/**
 * Every row has the share 2885 as its asset, which is where the share's own price request comes
 * from.
 */
const row = (nMarketSegmentId: number, nToken: number, nExpiryDate: number, nSpread = 0) =>
  ({
    nMarketSegmentId,
    nToken,
    nExpiryDate,
    nSpread,
    nAssetToken: 2885,
    sInstrumentName: 'FUTSTK',
  }) as ScripRow

const nse = c.C_V_MAPPED_NSE_DERIVATIVES
const bse = c.C_V_MAPPED_BSE_DERIVATIVES
/** Seconds since 1980 */
const [expired, near, far] = [1, 3e9, 3.1e9] as const
/**
 * `far` stands before `near`, so the order of arrival can't pass for sorting. 3e9 seconds is about
 * 95 years, which puts `near` around 2075.
 */
const rows = [
  row(nse, 2, far),
  row(bse, 9, near),
  row(nse, 1, near),
  row(nse, 3, near, 1),
  row(nse, 4, expired),
]

beforeEach(() => {
  getScrips.mockReset().mockResolvedValue(rows)
})

test('only running futures of the same exchange are listed, the nearest first, without spreads', async () => {
  const tokens = async (about: clsScripDetail) => (await futuresOf(about)).map(({ nToken }) => nToken)
  expect(await tokens(onNse())).toEqual([1, 2])
  expect(await tokens(onBse())).toEqual([9])
})

// OPTCUR gives FUTCUR by its letters 4 to 6. The same cut would turn OPTFUT into FUTFUT, hence its
// own case.
test.each([
  ['EQUITIES', c.C_V_NSE_CASH, 'FUTSTK'],
  ['OPTIDX', c.C_V_NSE_DERIVATIVES, 'FUTIDX'],
  ['FUTCOM', c.C_V_MCX_DERIVATIVES, 'FUTCOM'],
  ['OPTFUT', c.C_V_MCX_DERIVATIVES, 'FUTCOM'],
  ['OPTCUR', c.C_V_NSX_DERIVATIVES, 'FUTCUR'],
])('beside %s (segment %i) there are %s', async (InstrumentName, segment, instrument) => {
  await futuresOf(scrip(segment, 44, { InstrumentName }))
  expect(getScrips.mock.calls[0]?.[1]).toMatchObject({
    sInstrumentName: instrument,
    urlpath: expect.stringContaining(`${instrument}/null/RELIANCE/`) as string,
  })
})

test('the tab asks once, and takes prices of the futures and the share only while it is shown', async () => {
  const requests: string[] = []
  g.pubsub.subscribe('MTLREQ', ({ OperationType, ScripList }) =>
    requests.push(`${OperationType === 1 ? '+' : '-'}${ScripList.map(String).join()}`),
  )
  const props = reactive({ scrip: onNse(), shown: false })
  const tab = make(FuturesTab, { props })
  tab.lifespan.enter()
  void tab.onCreate()
  expect(getScrips).not.toHaveBeenCalled()
  for (const sign of ['+', '-', '+']) {
    props.shown = sign === '+'
    // Loading is asynchronous, so the message is waited for. Hiding the tab must give back the
    // same three keys that showing it asked for.
    await vi.waitFor(() => expect(requests).toEqual([`${sign}2-2-1,2-2-2,1-1-2885`]))
    requests.length = 0
  }
  // A list that isn't empty is kept, so the second showing only asks for prices again.
  expect(getScrips).toHaveBeenCalledOnce()
  tab.lifespan.finish()
})

test('a failed load says so, and is repeated', async () => {
  getScrips.mockRejectedValueOnce(new Error('offline'))
  const tab = make(FuturesTab, { props: { scrip: onNse(), shown: true } })
  tab.lifespan.enter()
  await tab.onCreate()
  expect(tab.futData.state).toBe('failed')
  // The rejection was for one call only; the retry gets the usual rows, of which two are running
  // NSE futures.
  await tab.retry()
  expect(tab.futData.data).toHaveLength(2)
  tab.lifespan.finish()
})
