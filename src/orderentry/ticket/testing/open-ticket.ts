import { vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsOrderEntryFormDetl, clsScripDetail, clsScripKey, clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsExchManager } from '@/exchange'
import { clsBestFiveResponse } from '@/feed/records'
import { http } from '@/platform/http'
import { FakeServer } from '@/services/testing/fake-server'
import { orderTicket } from '../../orderentry.routes'
import { PopupOrderEntry } from '../ticket.page'

function scripOf(segment: number, token: number, fields: Partial<clsScripDetail>) {
  const scrip = Object.assign(new clsScripDetail(), { symbol: 'ACME', PriceTick: 5 }, fields)
  scrip.scripDet = new clsScripKey(segment, token)
  scrip.formatScripDisplayName()
  return scrip
}

const share = { InstrumentName: 'EQUITIES', Series: 'EQ' }
const contract = (InstrumentName: string, MarketLot: number) => ({
  InstrumentName,
  MarketLot,
  ExpiryDate: '29DEC2099',
})

export const scrips = {
  nse: scripOf(c.C_V_NSE_CASH, 1, share),
  bse: scripOf(c.C_V_BSE_CASH, 2, share),
  lotShare: scripOf(c.C_V_NSE_CASH, 3, { ...share, MarketLot: 600 }),
  future: scripOf(c.C_V_NSE_DERIVATIVES, 4, contract('FUTIDX', 75)),
  gold: scripOf(c.C_V_MCX_DERIVATIVES, 5, contract('FUTCOM', 100)),
  dollar: scripOf(c.C_V_BSECDX_DERIVATIVES, 6, {
    ...contract('FUTCUR', 1000),
    DecimalLocator: '10000',
    PriceTick: 25,
  }),
  offer: scripOf(c.C_V_OFS_IPO_BONDS, 7, share),
}

/** Makes `g.User` a client who may trade everywhere, and returns the server that gets the ticket's requests. */
export function logIn(changes: Partial<clsUser> = {}) {
  const server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  const forContracts = ['INTRADAY', 'CARRYFORWARD', 'COVER', 'BRACKET']
  const exchangeWiseProductTypes = {
    NSE_EQ: ['DELIVERY', 'MARGIN', 'MTF', 'COVER', 'BRACKET'],
    BSE_EQ: ['DELIVERY', 'MARGIN'],
    NSE_FO: forContracts,
    MCX_FO: forContracts,
    BSE_CUR: forContracts,
  }
  const user = {
    userId: 'A',
    loginAllowed: -1,
    viewAllowed: -1,
    GTDDays: 30,
    GTDConfigDetails: [{ days: 30 }],
  }
  const exchangesList = Object.keys(exchangeWiseProductTypes)
  g.User = Object.assign(new clsUser(), user, { exchangeWiseProductTypes, exchangesList }, changes)
  g.ExchManager = new clsExchManager()
  return server
}

const opened: PopupOrderEntry[] = []

/** Opens a ticket that buys one lot from the watchlist, unless `fields` say otherwise. */
export function openTicket(scripDetl: clsScripDetail, fields: Partial<clsOrderEntryFormDetl> = {}) {
  const usual = { scripDetl, buySell: c.C_V_ORDER_BUY, pageSource: c.C_V_MARKETWATCH_PAGENO, orderQty: 1 }
  orderTicket.put(Object.assign(new clsOrderEntryFormDetl(), usual, fields))
  const page = make(PopupOrderEntry)
  page.onCreate()
  opened.push(page)
  return page
}

/** Ends the timers and subscriptions of the tickets that a test has opened. */
export const closeTickets = () => opened.splice(0).forEach((page) => page.lifespan.finish())

/** Delivers a depth with this best bid and offer. */
export function quote(page: PopupOrderEntry, sBid: string, sAsk: string, scrip = page.draft.scrip) {
  const level = { RowIndex: 0, sBid, sAsk, sBidQty: '1', sAskQty: '1', sBuyers: '1', sSellers: '1' }
  const fields = { Scrip: scrip.scripDet, LTP: sBid, DPR: '90.00-110.00', BestFiveData: [level] }
  page.receiveBestFiveResponse(Object.assign(new clsBestFiveResponse(), fields))
}
