// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { equitySipSettings } from '@/account/loaded-once'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { sipOrder } from '@/orderactions/testing/rows'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { TransactionService, type EQSIPOrderRow, type EQSIPRequest } from '@/services'
import * as kinds from '@/services/records/equity-sips'
import { sipModifyScreen } from '../orderentry.routes'
import { closeTickets, logIn, openTicket, scrips } from '../ticket/testing/open-ticket'
import { SipPlan } from './plan'
import { EqsipOrderModifyPage } from './sip-modify.page'
import { isEQSIPOrderAllowed } from './ticket-sip'

const { back } = vi.hoisted(() => ({ back: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back, settled: async () => {} }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const toOrders = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})

const sipSettings = (sides = ['BUY', 'SELL']) =>
  kinds.sipSettings({
    allowed_transaction_type: sides,
    eqsip_min_amount: 500,
    frequency_details: {
      DAILY: { installment_min: 5, installment_max: 250 },
      WEEKLY: { installment_min: 4, installment_max: 104, specific_week_days: ['MONDAY', 'FRIDAY'] },
      MONTHLY: { installment_min: 3, installment_max: 60, specific_dates: [1, 5, 22] },
    },
  })

let server: ReturnType<typeof logIn>
const sent = () =>
  server.bodies.filter((_, at) => server.asked[at]!.includes('orders/eqsip')) as EQSIPRequest[]

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({ now: new Date(2025, 0, 5, 10), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  server = logIn({
    eqsipSettingDetails: sipSettings(),
    eqsipScripMaster: kinds.sipScrips({ allowed_series: [{ exchange: 'NSE_EQ', series: 'EQ' }] }),
  })
  g.dConfigMaster.Add('APP_SHOW_EQSIP', 'ON')
  g.User.ClientFacilityTemplate.Add('SIPORSWP', '1')
})
afterEach(() => {
  closeTickets()
  vi.useRealTimers()
})

const stored = {
  investment_type: 'VALUE',
  invested_qty_or_val: 1000,
  cap_price: 0,
  no_of_installments: 12,
  frequency_type: 'MONTHLY',
  frequency_details: 'On 5',
}
const repeat = (changes = {}, buySell: number = c.C_V_ORDER_BUY) =>
  openTicket(scrips.nse, {
    pageSource: c.C_V_REORDER_PAGENO,
    productType: 'SIP',
    buySell,
    sipReOrderDetail: { ...stored, ...changes },
  })

function confirming(changes = {}) {
  const { sip } = repeat(changes)
  sip.openEQSSIPConfirm()
  sip.entry.sipTermsSelected = true
  return sip
}

type Page = ReturnType<typeof openTicket> | EqsipOrderModifyPage

function cover(page: Page) {
  page.onWillLeave()
  page.lifespan.leave()
}

async function uncover(page: Page) {
  page.lifespan.enter()
  page.onWillEnter()
  await vi.advanceTimersByTimeAsync(0)
}

describe('the plan', () => {
  test.each([
    [{ invested_qty_or_val: 0.5 }, 'Quantity Or Amount must be provided'],
    [{ frequency_type: 'YEARLY' }, 'Frequency must be selected'],
    [{ frequency_details: 'On 6' }, 'Date must be selected'],
    [{ frequency_type: 'WEEKLY', no_of_installments: 1 }, 'Day must be selected'],
    [{ no_of_installments: 61 }, 'No of Installments should be between 3 and 60'],
    [{ frequency_type: 'DAILY', no_of_installments: 4 }, 'No of Installments should be between 5 and 250'],
    [{ invested_qty_or_val: 400, cap_price: 600 }, 'Cap price should not be greater than Value'],
    [{ invested_qty_or_val: 499.99 }, 'Minimum Value should be 500'],
    [{ invested_qty_or_val: 500, cap_price: 500, no_of_installments: 60 }, ''],
    [{ frequency_type: 'DAILY', no_of_installments: 30 }, ''],
    [{ investment_type: 'QUANTITY', invested_qty_or_val: 2, cap_price: 600 }, ''],
  ])('%j: %s', (changes, objection) => {
    const plan = new SipPlan()
    plan.fill({ ...stored, ...changes })
    expect(plan.objection()).toBe(objection)
  })

  test('quantity and value replace each other, and a new frequency drops the date', () => {
    const plan = new SipPlan()
    plan.fill(stored)
    plan.eqQtyChange('007')
    expect([plan.selQuantityEQ, plan.selAmountEQ]).toEqual(['7', ''])
    plan.eqAmountChange('900')
    plan.onFrequencyChange('WEEKLY')
    expect(plan).toMatchObject({ selQuantityEQ: '', selSIPDate: '', eqsipDates: [] })
  })

  test('after a look at another product a SIP that sells still sells', async () => {
    const { sip, products } = repeat()
    sip.segmentChangedEQSIP('SELL')
    for (const product of ['DELIVERY', 'SIP'] as const) {
      products.prodTypeSegmentChanges(product)
      await nextTick()
    }
    expect(sip.selBuySellEQSIP).toBe('SELL')
  })

  test('it starts between today and the end of the month after next', () => {
    const plan = new SipPlan()
    expect(plan.startWindow()).toEqual({ min: new Date(2025, 0, 5), max: new Date(2025, 2, 31) })
    plan.dateChangedEQ(new Date(2025, 0, 4))
    expect(plan.SIPDate).toEqual(new Date(2025, 0, 5))
  })
})

describe('the SIP tab', () => {
  test('is offered for the listed shares, and not while an order is modified', () => {
    const hasTab = (...args: Parameters<typeof openTicket>) =>
      openTicket(...args).products.arrProductTypes.includes('SIP')
    const modify = { pageSource: c.C_V_ORDERBOOK_PAGENO }
    expect([hasTab(scrips.nse), hasTab(scrips.bse), hasTab(scrips.nse, modify)]).toEqual([true, false, false])
    const allowed_scripts = [{ exchange: 'NSE_EQ', series: 'EQ', symbol: 'TCS' }]
    g.User.eqsipScripMaster = { allowed_series: [], allowed_scripts }
    expect(['TCS', 'ACME'].map((symbol) => isEQSIPOrderAllowed(symbol, 'NSE_EQ', 'EQ'))).toEqual([
      true,
      false,
    ])
  })

  test('is offered also where the broker lists the exchange and not its segment', () => {
    g.User.eqsipScripMaster = kinds.sipScrips({ allowed_series: [{ exchange: 'NSE', series: 'EQ' }] })
    expect([scrips.nse, scrips.bse].map((scrip) => openTicket(scrip).sip.isOffered)).toEqual([true, false])
  })

  test.each([
    [['BUY', 'SELL'], c.C_V_ORDER_SELL, 'SELL', true],
    [['BUY'], c.C_V_ORDER_SELL, 'BUY', false],
    [['SELL'], c.C_V_ORDER_BUY, 'SELL', false],
  ])('with the sides %j, a repeated plan of side %i opens as %s', (sides, handed, side, hasSwitch) => {
    g.User.eqsipSettingDetails = sipSettings(sides)
    const page = repeat({}, handed)
    page.sip.openEQSSIPConfirm()
    expect([page.shownSide, page.sip.entry.order?.request.transaction_type]).toEqual([side, side])
    expect(page.sip.hasBuySellEQSIP).toBe(hasSwitch)
  })

  test('asks again for what the login could not load', async () => {
    const { eqsipScripMaster, eqsipSettingDetails } = g.User
    const lost = { eqsipScripMaster: undefined, eqsipSettingDetails: undefined }
    Object.assign(g.User, lost)
    server.answer = { status: 'success', data: eqsipScripMaster }
    const { products } = openTicket(scrips.nse)
    expect(products.arrProductTypes).not.toContain('SIP')
    await vi.waitFor(() => expect(products.arrProductTypes).toContain('SIP'))

    server.answer = { status: 'success', data: eqsipSettingDetails }
    const { sip } = repeat()
    await vi.waitFor(() => expect(sip.hasSIPTransactionAllowed).toBe(true))
    sip.openEQSSIPConfirm()
    expect([sip.entry.stage, said.mock.calls]).toEqual(['confirming', []])
  })

  test('slow replies neither refuse a repeated plan nor undo what was chosen for it', async () => {
    const { eqsipScripMaster, eqsipSettingDetails } = g.User
    Object.assign(g.User, { eqsipScripMaster: undefined, eqsipSettingDetails: undefined })
    const replies: (() => void)[] = []
    const late = <Data>(data?: Data) =>
      new Promise<{ status: string; data?: Data }>((resolve) =>
        replies.push(() => resolve({ status: 'success', data })),
      )
    vi.spyOn(TransactionService, 'getEQSIPScripMaster').mockImplementation(() => late(eqsipScripMaster))
    vi.spyOn(TransactionService, 'getEQSIPSettingDetails')
      .mockImplementationOnce(() => late({ ...eqsipSettingDetails! }))
      .mockResolvedValueOnce({ status: 'success', data: eqsipSettingDetails })
    void equitySipSettings() // by the login
    const { sip } = repeat()
    const { plan } = sip.entry
    await vi.waitFor(() => expect(plan.selFrequency.value).toBe('MONTHLY'))
    sip.openEQSSIPConfirm()
    plan.setFrequency('DAILY')
    for (const reply of replies) reply()
    await vi.waitFor(() => expect(sip.hasSIPTransactionAllowed).toBe(true))
    sip.openEQSSIPConfirm()
    expect([plan.selFrequency.value, sip.entry.stage, said.mock.calls]).toEqual(['DAILY', 'confirming', []])
  })

  test('as the default product it opens for purchases only', () => {
    const sExchange = JSON.stringify([{ marketSegmentId: c.C_V_NSE_CASH, productType: 'SIP' }])
    Object.assign(g.User, { userPreference: { sExchange } })
    const isShown = (buySell: number) => openTicket(scrips.nse, { buySell }).sip.isShown
    expect([c.C_V_ORDER_BUY, c.C_V_ORDER_SELL].map(isShown)).toEqual([true, false])
  })

  test('a repeated plan is refused on an exchange without SIPs', () => {
    const page = repeat()
    page.setScrip(scrips.bse)
    page.sip.openEQSSIPConfirm()
    expect(page.sip.entry.stage).toBe('form')
    expect(said).toHaveBeenCalledWith('SIP Order Entry Not Allowed')
  })

  test('an objection is gone when the plan has been corrected', () => {
    const withdraw = vi.spyOn(toastservice, 'withdraw').mockImplementation(() => {})
    const { sip } = repeat({ no_of_installments: 61 })
    sip.openEQSSIPConfirm()
    const [[objection] = []] = said.mock.calls
    sip.entry.plan.selNoOfInstallments = '12'
    sip.openEQSSIPConfirm()
    expect(sip.entry.stage).toBe('confirming')
    expect(withdraw).toHaveBeenLastCalledWith(objection)
  })

  test('a look at it leaves a sale a sale', async () => {
    g.User.eqsipSettingDetails = sipSettings(['BUY'])
    const page = openTicket(scrips.nse, { buySell: c.C_V_ORDER_SELL })
    page.products.prodTypeSegmentChanges('SIP')
    await nextTick()
    expect(page.shownSide).toBe('BUY')
    page.products.prodTypeSegmentChanges('DELIVERY')
    expect(page.draft.side).toBe('SELL')
  })

  test.each([
    [{ userStatus: 'Suspended' }, 'User is Inactive, SIP Order Entry not allowed'],
    [{ eqsipSettingDetails: sipSettings([]) }, 'SIP Order Entry Not Allowed'],
  ])('takes no plan when refused (%#)', (user, message) => {
    Object.assign(g.User, user)
    expect(confirming().entry.stage).toBe('form')
    expect(said).toHaveBeenCalledExactlyOnceWith(message)
  })

  test('sends what was confirmed, once, and only with the terms accepted', async () => {
    const { entry } = confirming({ invested_qty_or_val: 1000.75 })
    entry.sipTermsSelected = false
    await entry.placeOrderEQ()
    expect(sent()).toEqual([])

    entry.sipTermsSelected = true
    entry.plan.eqQtyChange('9')
    await Promise.all([entry.placeOrderEQ(), entry.placeOrderEQ()])
    expect(sent()).toMatchObject([
      {
        scrip_info: { exchange: 'NSE_EQ', symbol: 'ACME', series: 'EQ', expiry_date: '', strike_price: '' },
        frequency_details: { frequency_start_date: '05-01-2025', frequency_monthly_option: 'DATE' },
        invested_by: 'VALUE',
        quantity_or_value: 1000.75,
        cap_price: 0,
        sip_id: '',
      },
    ])
    expect(entry.confirmTxt).toBe(
      'You have placed an Equity SIP order to BUY 1000.75 Value share(s) of ACME every month for 12 installments',
    )
    vi.advanceTimersByTime(5000)
    expect(toOrders).toHaveBeenCalledExactlyOnceWith({ type: 'SIP', mode: 'all' })
  })

  test('a form that has been open since yesterday starts its plan today', () => {
    const { sip } = repeat()
    vi.setSystemTime(new Date(2025, 0, 6, 10))
    sip.openEQSSIPConfirm()
    expect(sip.entry.order?.request.frequency_details.frequency_start_date).toBe('06-01-2025')
  })

  test.each([200, 400])(
    'a refusal with status %i holds until the form is confirmed again',
    async (status) => {
      Object.assign(server, { status, answer: { status: 'error', message: 'No such plan' } })
      const sip = confirming()
      await sip.entry.placeOrderEQ()
      expect(sip.entry).toMatchObject({ stage: 'confirming', errorMessage: 'No such plan', canPlace: false })
      sip.entry.closeConfirmationSheet()
      sip.openEQSSIPConfirm()
      expect(sip.entry).toMatchObject({ stage: 'confirming', errorMessage: '', sipTermsSelected: false })
    },
  )

  test('an unknown outcome stays on show, and cannot be sent again', async () => {
    Object.assign(server, { status: 504, answer: null })
    const sip = confirming()
    await sip.entry.placeOrderEQ()
    vi.advanceTimersByTime(6000)
    expect([sip.entry.stage, sip.entry.outcome?.state]).toEqual(['result', 'unknown'])
    sip.entry.closeConfirmation()
    sip.openEQSSIPConfirm()
    await sip.entry.placeOrderEQ()
    expect(sent()).toHaveLength(1)
  })

  test.each([
    [200, 'done'],
    [504, 'result'],
  ])('covered during its result (status %i), the ticket closes on return', async (status, stage) => {
    server.status = status
    const page = repeat()
    page.sip.openEQSSIPConfirm()
    page.sip.entry.acceptTerms(true)
    await page.sip.entry.placeOrderEQ()
    cover(page)
    expect(page.sip.entry.stage).toBe(stage)
    page.sip.entry.closeConfirmation()
    expect(toOrders).not.toHaveBeenCalled()
    await uncover(page)
    expect(toOrders).toHaveBeenCalledOnce()
  })

  test.each([
    [200, undefined, /^You have placed/],
    [400, { message: 'No such plan' }, /^No such plan/],
    [504, null, /unknown/],
  ])('replaced while sending (status %i), it still tells the outcome', async (status, answer, text) => {
    const told = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => {})
    Object.assign(server, { status }, answer === undefined ? {} : { answer })
    const place = TransactionService.placeEQSIPOrder
    vi.spyOn(TransactionService, 'placeEQSIPOrder').mockImplementationOnce((plan) => {
      closeTickets()
      return place(plan)
    })
    await confirming().entry.placeOrderEQ()
    expect(told).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(text))
  })

  test('a guest sends nothing', async () => {
    const prompt = vi.spyOn(AlertService, 'showAlertForGuestUser').mockResolvedValue(undefined)
    const { entry } = confirming()
    g.User.isGuestUser = true
    await entry.placeOrderEQ()
    expect([prompt.mock.calls.length, sent()]).toEqual([1, []])
  })

  test('terms that fail, or come after the confirmation has closed, open no sheet', async () => {
    vi.spyOn(HttpService, 'getStaticFile')
      .mockRejectedValueOnce(new Error('offline'))
      .mockResolvedValueOnce('Terms')
    const { entry } = confirming()
    await entry.showTermsconditions()
    expect([entry.terms, said.mock.calls.length]).toEqual(['closed', 1])
    const late = entry.showTermsconditions()
    entry.closeConfirmationSheet()
    await late
    expect(entry.terms).toBe('closed')
  })
})

describe('changing a plan', () => {
  async function openChange(fields: Partial<EQSIPOrderRow>) {
    const plan = sipOrder('S7', { series: 'EQ', ...fields })
    vi.spyOn(TransactionService, 'getEQSIPOrderDetails').mockResolvedValue({ data: plan })
    sipModifyScreen.put(plan)
    const page = make(EqsipOrderModifyPage)
    await page.onCreate()
    return page
  }

  test.each<[Partial<EQSIPOrderRow>, object]>([
    [
      { status: 'STOPPED', installment_date: 'NA', cap_price: 1234.5 },
      {
        cap_price: 1234.5,
        invested_by: 'QUANTITY',
        quantity_or_value: 5,
        frequency_details: { frequency_specific_date: '5', frequency_start_date: '05-03-2024' },
      },
    ],
    [
      { frequency_details: 'Monthly', installment_date: '2025-Jul-22' },
      { frequency_details: { frequency_specific_date: '22' } },
    ],
    [
      { frequency_details: 'Every 1 month', installment_date: '2025-Jul-22' },
      { frequency_details: { frequency_specific_date: '22' } },
    ],
    [
      { frequency_details: 'Every 1 month on 5', installment_date: '2025-Jul-22' },
      { frequency_details: { frequency_specific_date: '5' } },
    ],
    [
      { investment_type: 'VALUE', invested_qty_or_val: 5000.75, cap_price: 0.85, transaction_type: 'SELL' },
      { invested_by: 'VALUE', quantity_or_value: 5000.75, cap_price: 0.85, transaction_type: 'SELL' },
    ],
    [
      { frequency_type: 'WEEKLY', frequency_details: 'Friday' },
      { frequency_details: { frequency_days: 'FRIDAY' } },
    ],
    [
      { frequency_type: 'WEEKLY', frequency_details: 'Every Monday' },
      {
        frequency_details: {
          frequency_days: 'MONDAY',
          frequency_specific_date: '',
          frequency_monthly_option: '',
        },
      },
    ],
  ])('saved unchanged, %j stays what it is', async (row, body) => {
    const page = await openChange(row)
    page.openEQSSIPConfirm()
    await page.entry.placeOrderEQ()
    expect(sent()).toMatchObject([{ ...body, sip_id: 'S7', ltp: '0.00' }])
    page.entry.gotoTransaction()
    vi.advanceTimersByTime(2000)
    expect(toOrders).toHaveBeenCalledOnce()
  })

  test('its result does not take the user away from a screen that covers it', async () => {
    const page = await openChange({})
    page.openEQSSIPConfirm()
    const place = TransactionService.placeEQSIPOrder
    vi.spyOn(TransactionService, 'placeEQSIPOrder').mockImplementationOnce((plan) => {
      cover(page)
      return place(plan)
    })
    await page.entry.placeOrderEQ()
    page.entry.closeConfirmation()
    expect(toOrders).not.toHaveBeenCalled()
    await uncover(page)
    expect(toOrders).toHaveBeenCalledOnce()
  })

  test.each(['5', '22'])('the date %s returns with its frequency', async (date) => {
    const { plan } = (await openChange({})).entry
    plan.selSIPDate = date
    plan.setFrequency('WEEKLY')
    expect([plan.selSIPDate, plan.selSIPDay]).toEqual(['', ''])
    plan.setFrequency('MONTHLY')
    expect(plan.selSIPDate).toBe(date)
  })

  test('missing settings are fetched, with a retry', async () => {
    g.User.eqsipSettingDetails = undefined
    server.status = 500
    const page = await openChange({})
    expect(page.form.state).toBe('failed')
    Object.assign(server, { status: 200, answer: { status: 'success', data: sipSettings() } })
    await page.load()
    expect([page.form.state, page.entry.plan.objection()]).toEqual(['ready', ''])
  })
})
