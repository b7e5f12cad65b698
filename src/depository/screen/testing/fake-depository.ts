/*
 * Sets up a logged-in user, a sale, holdings and a summary reply that fit each other, and a fake
 * browser that plays the depository's page. The scrip TCS runs through the sale, the summary's
 * detail and its table, so code that matches them by ISIN finds it. userAt replaces global state
 * that the code under test reads. fakePage must be called before a page is opened; its `finish` or
 * `exit` then ends that page.
 */
import { vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import { clsScripDetail, clsScripKey, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { browser } from '@/platform/browser'
import type { DPQtyRow, EDISLimits } from '@/services'
import { edisSummary } from '@/services/records/depository'
import type { Sale } from '../authorisation'

/** Logs in a user without a power of attorney. */
export function userAt(sDepository: string, multiIsin = '') {
  g.User = Object.assign(new clsUser(), { userCode: '7', POAStatus: false, interopSettingDetails: [] })
  g.User.DPDetails = [
    { sDepository, sDPId: '12081600', nBeneficiaryAccountNumber: '0123', URL: 'https://dp.test' },
  ]
  // A fresh dictionary drops what an earlier test configured, so a test adds its own keys after
  // this call.
  g.dConfigMaster = new Dictionary()
  g.dConfigMaster.Add('APP_MULTI_ISIN_NSDL', multiIsin)
  g.dConfigMaster.Add('APP_PELLOW_URL', 'https://web.test/')
  g.dMsgMaster = new Dictionary()
  g.dMsgMaster.Add('EDIS02', 'Too many on {1}.')
  const loginAllowed = new Dictionary<string>()
  loginAllowed.Add(String(c.C_V_BSE_CASH), c.C_S_ON)
  g.ExchManager = { loginAllowed } as typeof g.ExchManager
}

/** A delivery sale of 20 TCS on BSE, whose segment id (3) and mapped id (8) differ. */
export const saleOf = (changes: Partial<Sale> = {}, instrument = 'Equities'): Sale => ({
  side: 'SELL',
  productType: c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
  quantity: 20,
  scrip: Object.assign(new clsScripDetail(), {
    scripDet: new clsScripKey(c.C_V_BSE_CASH, '532540'),
    _InstrumentName: instrument,
    _ExchangeName: 'BSE',
    ISIN: 'TCS',
    SecurityDesc: 'TCS LTD',
  }),
  ...changes,
})

/** 25 shares, none of them authorised. The name serves as the ISIN. */
export const holding = (name: string, changes: Partial<DPQtyRow> = {}): DPQtyRow => ({
  sISINCode: name,
  sSecurityDesc: `${name} LTD`,
  nSettlementType: 1,
  eDISRequestQty: 25,
  eDISCheckQty: 0,
  eDISDPQty: 25,
  ApprovedQuantity: 0,
  TotalFreeQty: 25,
  TodayFreeQty: 0,
  ClosePrice: 100,
  RevokeAllow: false,
  ...changes,
})

/**
 * At a price of 100, validateAuthorisation lets 500 shares pass Singletrans and refuses 501.
 */
export const limits: EDISLimits = {
  UserTranCount: 0,
  MaxTranCount: 10,
  PerDayTransactionvalue: 100_000,
  ValueUtilized: 0,
  Singletrans: 50_000,
  DPCheck: 1,
}

/**
 * `changes` replaces whole fields of the data, so a new DPDetail must be complete. The -1 names no
 * quantity: authoriseOneScrip then takes the smaller of the sale's 20 and the 25 that the TCS row
 * offers.
 */
export const summaryOf = (changes: object = {}) =>
  ({
    status: 'Success',
    data: edisSummary((detail) => detail)({
      ResponseStatus: true,
      DPDetail: { ISIN: 'TCS', QuantityToHold: -1, SecurityDescription: 'TCS LTD', nSettlementType: 1 },
      DPQtyTable: [holding('INFY'), holding('TCS')],
      EDISCDSLValidation: [limits],
      ...changes,
    }),
  }) as never

/** Stands in for the in-app browser and the browser tab. Needs fake timers. */
export function fakePage() {
  // Holds the end listener of the page opened last, in-app or tab; `close` and `exit` both call
  // it.
  let onExit = () => {}
  const page = {
    urls: [] as string[],
    run: vi.fn<() => Promise<unknown>>().mockResolvedValue(''),
    close: vi.fn(() => onExit()),
    load: () => {},
    /** The fields of the last link. */
    get fields() {
      const query = new URL(page.urls.at(-1)!).searchParams
      // URLSearchParams reads a plus sign as a space, but base64 uses the plus; atob would drop
      // the space and garble the rest.
      const encoded = query.get('enct')?.replaceAll(' ', '+')
      return Object.fromEntries(encoded ? new URLSearchParams(atob(encoded)) : query)
    },
    get scrips() {
      const scrips = JSON.parse(page.fields.ScripDetails!) as { ISIN: string; Quantity: number }[]
      return scrips.map(({ ISIN, Quantity }) => [ISIN, Quantity])
    },
    /** Ends the page with a result, after a few polls without one. */
    async finish(result: object | string) {
      await vi.advanceTimersByTimeAsync(600)
      page.run.mockResolvedValue(typeof result === 'string' ? result : JSON.stringify(result))
      await vi.advanceTimersByTimeAsync(200)
      // Emptied again, or the next page would find this result at its first poll.
      page.run.mockResolvedValue('')
    },
    async exit() {
      await vi.advanceTimersByTimeAsync(600)
      onExit()
    },
  }
  vi.spyOn(browser, 'openInApp').mockImplementation(async (url) => {
    page.urls.push(url)
    return { onLoad() {}, onExit: (listener) => (onExit = listener), run: page.run, close: page.close }
  })
  vi.spyOn(browser, 'openTab').mockImplementation(async (url) => {
    page.urls.push(url)
    return { onLoad: (listener) => (page.load = listener), onFinish: (listener) => (onExit = listener) }
  })
  return page
}
