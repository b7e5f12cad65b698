/*
 * Tests the alert form from the opened page down to the request that the engine service receives.
 * The service calls, the toasts and the navigation are replaced, while the page, its amount entry
 * and the request builder run for real. `open` hands a scrip to the page as the router would find
 * it, and each test then acts through the page's own methods. `load` stands for the alerts the
 * engine has stored, so its answer decides whether an alert counts as changed, deleted or saved
 * after all.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { AlertEngineService } from '@/services/alerts'
import type { ScripAlert } from '@/services/records'
import { scripAlert } from '@/services/records/alerts'
import * as information from '@/services/scrips/information'
import { back, replace } from '@/ui/stack'
import { setAlertScreen } from '../alerts.routes'
import { SetalertsPage } from './setalerts.page'

// Only the two moves that the tests check are replaced; the rest of the stack stays real, since
// the handover and the routes build on it.
vi.mock('@/ui/stack', async (real) => ({ ...(await real<object>()), back: vi.fn(), replace: vi.fn() }))
vi.mock('@/core/log', async (real) => ({ ...(await real<object>()), logError: vi.fn() }))
// The previous day's prices, from which the pivot levels in the last test are worked out.
vi.spyOn(information, 'fetchScripInformation').mockResolvedValue({
  PrevDayOpen: '104',
  PrevDayHigh: '105.37',
  PrevDayLow: '100.11',
  PrevDayClose: '103.33',
} as never)
const load = vi.spyOn(AlertEngineService, 'getScripAlerts').mockResolvedValue({ status: 'success', data: [] })
const set = vi.spyOn(AlertEngineService, 'setScripAlert')
const update = vi.spyOn(AlertEngineService, 'updateScripAlert')
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

const share = scrip({ nMarketSegmentId: c.C_V_MAPPED_BSE_CASH, nToken: 500325 })
/**
 * Its price divisor of 10000000 gives prices four decimals and makes the unit of its stored values
 * differ from that of the share.
 */
const currency = future(20, {
  nMarketSegmentId: c.C_V_MAPPED_NSX_DERIVATIVES,
  sInstrumentName: 'FUTCUR',
  nPriceBdAttribute: '10000000',
})

/** The form as it opens for a scrip, or for an alert on it. */
async function open(row = share, alertobj?: ScripAlert) {
  const { scripDetail } = CommonMethods.getScripObject(row)
  // The handover must be filled before `make`, because the page takes its scrip in a field
  // initialiser.
  setAlertScreen.put(Object.assign(scripDetail, alertobj && { alertobj }))
  const page = make(SetalertsPage)
  page.onCreate()
  page.lifespan.enter()
  await Promise.resolve()
  return page
}

/**
 * Types as the user does: `tidy` follows `type` and brings a price to the decimals of its scrip,
 * while a quantity stays as typed.
 */
function useValue(page: SetalertsPage, amount: string) {
  page.setPriceComparartorValue('USE_VALUE')
  page.amount.type(amount)
  page.amount.tidy()
}

/**
 * An alert as the engine returns it. Its token 7 and its ids differ from anything the form could
 * make up, which shows that a change takes them from here.
 */
const stored = (field: string, reference: string, value: number | string) =>
  scripAlert({
    condition: [
      {
        operand1: { marketsegment: c.C_V_MAPPED_NSX_DERIVATIVES, token: 7, field },
        operand2: { marketsegment: c.C_V_MAPPED_NSX_DERIVATIVES, token: 7, field: reference, value },
        operator: '<',
      },
    ],
    data: { remarks: 'x', userid: 'U', tenantid: '1', symbol: 'USDINR', alertType: 'PRICE', category: 'FAO' },
    expiration: -1,
    createDate: '2025-01-01T00:00:00.000Z',
    serverAlertId: '42',
    UniqueId: '43',
  })

// Clearing forgets the calls but keeps the replaced behaviour. `set` and `update` are therefore
// given their success again, because some tests let them fail. `load` keeps its last answer, so a
// test that needs a certain list has to set it.
beforeEach(() => {
  vi.clearAllMocks()
  g.User.isGuestUser = false
  g.dConfigMaster.Add('APP_KORVEL_ALERT', 'ON')
  set.mockResolvedValue({ status: 'success' })
  update.mockResolvedValue({ status: 'success' })
})

// The same typing gives different units: 123.45 × 100 is 12345 for the share, and 83.2525 ×
// 10000000 is 832525000 for the currency future.
test.each([
  ['a BSE share', share, '123.45', 12345, c.C_V_MAPPED_BSE_CASH, 'EQ'],
  ['a currency future', currency, '83.2525', 832525000, c.C_V_MAPPED_NSX_DERIVATIVES, 'FAO'],
])('the price of %s travels in the unit of its segment', async (_, row, typed, value, segment, category) => {
  const page = await open(row)
  useValue(page, typed)
  await page.setAlert()
  expect(set.mock.lastCall![0]).toMatchObject({
    condition: [
      {
        operand1: { marketsegment: segment, field: 'LASTTRADEDPRICE' },
        operand2: { marketsegment: segment, field: 'USE_VALUE', value },
        operator: '>=',
      },
    ],
    data: { category, alertType: 'USE_VALUE', symbol: 'SBIN' },
    expiration: 'GTC',
  })
  expect(page.showAlertSuccess).toBe(true)
})

// Each text fails in its own way. "0" loses its leading zero and becomes empty, "0.00" still
// counts as 0, and "." is no number at all. For a volume `tidy` does nothing, so there `isGiven`
// alone has to refuse the ".".
test.each(['', '0', '.', '0.00'])('the amount "%s" sends nothing', async (typed) => {
  const page = await open()
  useValue(page, typed)
  await page.setAlert()
  expect(said).toHaveBeenLastCalledWith('Amount cannot be zero')
  page.setAlertValue('BIDQUANTITY')
  useValue(page, typed)
  await page.setAlert()
  expect(said).toHaveBeenLastCalledWith('Volume cannot be zero')
  expect(set).not.toHaveBeenCalled()
})

test('a quantity travels as it was typed, and is compared with volumes', async () => {
  const page = await open()
  page.setAlertValue('LASTTRADEDQUANTITY')
  expect(page.pricevalueArray.map(({ value }) => value)).toEqual(['PREVIOUSVOLUME', 'USE_VALUE'])
  useValue(page, '500')
  await page.setAlert()
  // The value is still a string: the conversion to the segment's unit is for prices only and would
  // have multiplied it.
  expect(set.mock.lastCall![0].condition[0]!.operand2.value).toBe('500')
})

// The 120 is typed first so that an amount left over would show up in the request.
test.each([
  ['BIDPRICE', 'PREVIOUSCLOSE'],
  ['BIDQUANTITY', 'PREVIOUSVOLUME'],
])('%s begins with its first reference, and takes no amount over', async (field, reference) => {
  const page = await open()
  useValue(page, '120')
  page.setAlertValue(field)
  expect([page.pricevalue, page.usesValue]).toEqual([reference, false])
  await page.setAlert()
  expect(Number(set.mock.lastCall![0].condition[0]!.operand2.value)).toBe(0)
})

// The first failure finds no stored alert and is reported. In the second the engine stores the
// alert before the reply breaks off, so the search finds it and the form reports success without
// another toast; the count stays at 1.
test('an alert whose reply was lost is looked for before it is called a failure', async () => {
  set.mockRejectedValue(new Error('offline'))
  const page = await open()
  await page.setAlert()
  expect([page.showAlertSuccess, said.mock.lastCall]).toEqual([false, ['Unable to set alert ']])

  set.mockImplementation(async (alert) => {
    // The list gets the very request that was sent, plus an id from the server. Only the next
    // reading sees it.
    load.mockResolvedValueOnce({ status: 'success', data: [scripAlert({ ...alert, serverAlertId: 9 })] })
    throw new Error('The reply was lost')
  })
  await page.setAlert()
  expect([page.showAlertSuccess, said.mock.calls.length]).toEqual([true, 1])
})

test('a changed alert opens with its stored choices and keeps its ids', async () => {
  const alert = stored('LastTradedPrice', 'USE_VALUE', 832525000)
  // The stored list holds the same alert, so the check for changes on another device lets the save
  // pass.
  load.mockResolvedValue({ status: 'success', data: [alert] })
  const page = await open(currency, alert)
  expect([page.alerttext, page.comparatortext, page.pricetext, page.amount.selectedPrice]).toEqual([
    'Last Traded Price',
    '< (Less than)',
    'Use Value',
    '83.2525',
  ])
  expect([page.isGTC, page.footerLabel]).toEqual([false, 'Save Changes'])
  await page.setAlert()
  // 832525000 was shown as 83.2525 and has to come back as the same number. Token 7 proves that
  // the scrip is taken from the stored alert and not from the row that opened the form.
  expect(update.mock.lastCall![0]).toMatchObject({
    condition: [{ operand1: { token: 7 }, operand2: { value: 832525000 }, operator: '<' }],
    serverAlertId: '42',
    UniqueId: '43',
    expiration: -1,
  })
  expect(said).toHaveBeenLastCalledWith('Changes saved successfully.')
  expect(back).toHaveBeenCalledOnce()
})

test('what is typed after the tap is not saved', async () => {
  const alert = stored('LastTradedPrice', 'USE_VALUE', 832525000)
  load.mockResolvedValue({ status: 'success', data: [alert] })
  const page = await open(currency, alert)
  // Not awaited on purpose. `setAlert` builds its request before its first wait, so the 8 typed
  // next comes too late to be sent.
  const saving = page.setAlert()
  page.amount.type('8')
  await saving
  expect(update.mock.lastCall![0].condition[0]!.operand2.value).toBe(832525000)
})

test.each<[string, Partial<ScripAlert>[], string]>([
  ['changed', [{ createDate: '2025-01-02T00:00:00.000Z' }], 'changed on another device'],
  ['deleted', [], 'no longer exists'],
])('an alert that another device has %s is not written back', async (_, now, reason) => {
  const alert = stored('LastTradedPrice', 'USE_VALUE', 832525000)
  const page = await open(currency, alert)
  // Changed only after the page has opened, as if the other device had acted while the form was in
  // use.
  load.mockResolvedValue({ status: 'success', data: now.map((change) => ({ ...alert, ...change })) })
  await page.setAlert()
  expect(said).toHaveBeenLastCalledWith(expect.stringContaining(reason))
  expect(update).not.toHaveBeenCalled()
})

test('a change that outlasts its session is not written into the alerts of the next client', async () => {
  const page = await open(currency, stored('LastTradedPrice', 'USE_VALUE', 832525000))
  // The user is replaced while the alerts are being read, and then the reading fails. The message
  // must name the ended session, and nothing may be sent for the new user.
  load.mockImplementationOnce(async () => {
    g.User = new clsUser()
    throw new Error('No answer')
  })
  await page.setAlert()
  expect(said).toHaveBeenLastCalledWith(expect.stringContaining('session has ended'))
  expect(update).not.toHaveBeenCalled()
})

// The failures are functions because `beforeEach` would overwrite anything set while the table is
// built.
test.each<[string, () => unknown, string]>([
  [
    'refused',
    () => set.mockResolvedValue({ status: 'error', message: 'Too many alerts' }),
    'Too many alerts',
  ],
  ['not sent', () => set.mockRejectedValue(new Error('offline')), 'Unable to set alert '],
])('an alert that was %s leaves the form as it is', async (_, fail, reason) => {
  fail()
  const page = await open()
  useValue(page, '100')
  await page.setAlert()
  // The "100" was tidied to "100.00" before sending, and it is still there for another try.
  expect([page.showAlertSuccess, page.amount.selectedPrice]).toEqual([false, '100.00'])
  expect(said).toHaveBeenLastCalledWith(reason)
})

test('a double tap sets one alert, and the way to the alerts ends the return by itself', async () => {
  // The fake clock has to be in place before the alert is set, or the five seconds would run on
  // the real one.
  vi.useFakeTimers()
  const page = await open()
  await Promise.all([page.setAlert(), page.setAlert()])
  expect(set).toHaveBeenCalledOnce()
  page.showManageAlerts()
  // The replaced `replace` closes no screen, so the test plays the leaving itself. Going 6000
  // milliseconds on passes the 5000 of the success view, and `back` must still not be called.
  page.lifespan.leave()
  vi.advanceTimersByTime(6000)
  expect(replace).toHaveBeenCalledExactlyOnceWith('recommendation')
  expect(back).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('without the alert engine there is one figure with three references, until it triggers', async () => {
  // Switched off before `open`, because the page reads the setting while it is built. `beforeEach`
  // switches it on again for the next test.
  g.dConfigMaster.Add('APP_KORVEL_ALERT', 'OFF')
  const page = await open()
  expect(page.alertvalueArray).toHaveLength(1)
  expect(page.pricevalueArray.map(({ value }) => value)).toEqual(['LIFETIMEHIGH', 'LIFETIMELOW', 'USE_VALUE'])
  await page.setAlert()
  const { condition, expiration } = set.mock.lastCall![0]
  expect([condition[0]!.operand2.field, expiration]).toEqual(['LIFETIMEHIGH', 'GTC'])
})

test('a pivot level becomes the amount, and goes with the watched figure', async () => {
  const page = await open()
  // The levels come after a wait that `open` does not cover, so the test polls until all seven are
  // there.
  await vi.waitFor(() => expect(page.amount.pivotPoints).toHaveLength(7))
  // (105.37 + 100.11 + 103.33) / 3 is 102.94 after rounding, and the other levels build on the
  // rounded pivot: R1 is 2 × 102.94 − 100.11 = 105.77, where the unrounded one would give 105.76.
  // R2 adds the day's range of 5.26 to the pivot, and R3 adds it twice.
  expect(page.amount.pivotPoints.map(({ point, value }) => `${point} ${value}`)).toEqual(
    'S1 100.51,S2 97.68,S3 92.42,Pivot 102.94,R1 105.77,R2 108.20,R3 113.46'.split(','),
  )
  page.amount.pick('R1')
  expect(page.amount.selectedPrice).toBe('105.77')
  page.amount.type('106')
  expect(page.amount.selectedPivotPoint).toBe('')
  page.amount.pick('R1')
  page.setAlertValue('BIDPRICE')
  // The watched figure takes the level's name away together with its price, so no level stays
  // marked beside an empty amount.
  expect([page.amount.selectedPrice, page.amount.selectedPivotPoint]).toEqual(['', ''])
})
