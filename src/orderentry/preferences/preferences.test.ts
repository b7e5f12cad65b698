// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { UserPreference } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { isSlicingOn, writeSlicingSwitch } from '../public/slicing-switches'
import { closeTickets, logIn, openTicket, scrips } from '../ticket/testing/open-ticket'
import { OrderProductTypePage } from './order-product-type.page'
import { OrderProtectionPage } from './order-protection.page'

const { back, choose } = vi.hoisted(() => ({ back: vi.fn(), choose: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back }))
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), choose }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

const [nse, bse, futures] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH, c.C_V_NSE_DERIVATIVES]
const nameOf = clsTradingMethod.getExchangeNameDesc
const tooHigh = 'Protection percentage should be less than 99.'
const failure = 'Unable to save your preferences, please try again.'

let server: ReturnType<typeof logIn>
const lastSent = () => server.bodies.at(-1) as UserPreference
const store = (fields: Partial<UserPreference>) =>
  (g.User.userPreference = g.User.savedUserPref = { id: 'P', sTheme: 'dark', ...fields } as UserPreference)

beforeEach(() => {
  vi.clearAllMocks()
  server = logIn({ productTypesList: ['DELIVERY', 'INTRADAY', 'MTF', 'COVER', 'BRACKET'] })
  // The gateway returns the document that it has stored.
  server.answer = { toJSON: () => ({ status: 'success', data: lastSent() }) }
  store({})
})
afterEach(closeTickets)

async function open<Page extends OrderProductTypePage | OrderProtectionPage>(screen: new () => Page) {
  const page = make(screen)
  await page.onCreate()
  return page
}

describe('order preferences', () => {
  const entry = { exchange: nameOf(bse), marketSegmentId: bse, productType: 'MARGIN', orderType: 'SL' }

  test.each([
    [JSON.stringify([{ ...entry, protection: 'NaN' }]), bse, 'MARGIN', 'SL LIMIT'],
    [JSON.stringify([{ ...entry, exchange: '' }]), nse, '', 'LIMIT'],
    ['{"sExchange":1}', nse, '', 'LIMIT'],
  ])('opens %s', async (sExchange, selMarketSegId, selProductType, orderTypeText) => {
    store({ sExchange })
    const page = await open(OrderProductTypePage)
    expect(page).toMatchObject({ selMarketSegId, selProductType, orderTypeText, selProtection: '0' })
  })

  test('offers no product with legs, and MTF only for shares', async () => {
    g.ExchManager.dcProductType.Add(nse, 'MTF$COVER$DELIVERY$BRACKET')
    g.ExchManager.dcProductType.Add(futures, 'MTF$COVER')
    const page = await open(OrderProductTypePage)
    expect(page.productTypes.map(({ value }) => value)).toEqual(['MTF', 'DELIVERY'])
    await page.onExchangeChange(futures)
    expect(page.productTypes.map(({ value }) => value)).toEqual(['DELIVERY', 'INTRADAY'])
  })

  test('a first save is appended with "" for no product, and keeps everything else', async () => {
    store({ sExchange: JSON.stringify([entry]) })
    const page = await open(OrderProductTypePage)
    await page.onExchangeChange(nse)
    page.updateSelOrderType('RL-MKT')
    page.updateSelOrderType('RL-MKT')
    choose.mockResolvedValue('save')
    await page.onExchangeChange(bse)
    const added = { exchange: nameOf(nse), marketSegmentId: nse, productType: '', orderType: 'RL-MKT' }
    expect(JSON.parse(lastSent().sExchange)).toEqual([entry, { ...added, selected: true, protection: 0 }])
    expect([lastSent().sTheme, page.selProductType, page.hasChanges]).toEqual(['dark', 'MARGIN', false])
  })

  test('what another device has chosen since stays, but for what is changed here', async () => {
    store({ sExchange: JSON.stringify([{ ...entry, protection: 0 }]) })
    const page = await open(OrderProductTypePage)
    store({ sExchange: JSON.stringify([{ ...entry, productType: 'DELIVERY', protection: '3' }]) })
    page.updateSelOrderType('RL-MKT')
    await page.saveUpdatedOrderPreference()
    const [stored] = JSON.parse(lastSent().sExchange) as object[]
    expect(stored).toEqual({ ...entry, productType: 'DELIVERY', protection: '3', orderType: 'RL-MKT' })
    expect([page.selProductType, page.selProtection]).toEqual(['DELIVERY', '3'])
  })

  test('the first save of a user keeps their push topics and their theme', async () => {
    store({ sTheme: '' })
    g.lstTopicList = [{ TopicNo: 7, Selected: true } as never]
    const page = await open(OrderProductTypePage)
    page.onProductTypeChange('MTF')
    await page.saveUpdatedOrderPreference()
    expect(lastSent()).toMatchObject({
      sNotification: '[{"TopicNo":7,"Selected":true}]',
      sTheme: g.defaultTheme,
    })
  })

  test('a plain new order starts with what was saved', async () => {
    const page = await open(OrderProductTypePage)
    page.onProductTypeChange('INTRADAY')
    page.updateSelOrderType('RL-MKT')
    page.onProtectionPercChange('2.5')
    await page.saveUpdatedOrderPreference()
    const expected = { product: 'MARGIN', priceTab: c.C_S_ORDER_MARKET_TEXT, protection: '2.5' }
    expect(openTicket(scrips.nse).draft).toMatchObject(expected)
    expect(openTicket(scrips.bse).draft).toMatchObject({
      product: 'DELIVERY',
      priceTab: c.C_S_ORDER_LIMIT_TEXT,
    })
  })

  test('a protection above 99 is not saved on any way', async () => {
    const page = await open(OrderProductTypePage)
    page.onProtectionPercChange('98.5')
    page.plusminus('plus')
    choose.mockResolvedValue('save')
    await page.saveUpdatedOrderPreference()
    await page.onExchangeChange(bse)
    await page.goBack()
    expect(said.mock.calls.flat()).toEqual([tooHigh, tooHigh, tooHigh, tooHigh])
    expect([server.asked, page.selMarketSegId, back.mock.calls]).toEqual([[], nse, []])
  })

  test('a failed save is reported, keeps the stored record and can be repeated', async () => {
    const page = await open(OrderProductTypePage)
    page.onProductTypeChange('MTF')
    server.status = 500
    choose.mockResolvedValue('save')
    await page.onExchangeChange(bse)
    expect(said).toHaveBeenCalledExactlyOnceWith(failure)
    expect(page).toMatchObject({ selMarketSegId: nse, hasChanges: true, isSaving: false })
    expect(g.User.userPreference?.sExchange).toBeUndefined()
  })

  test('the slicing switch is stored with "Save", for its own segment', async () => {
    g.User.ClientFacilityTemplate.Add('ORDERSLICING', '1')
    await writeSlicingSwitch(c.C_V_BSE_DERIVATIVES, true)
    const page = await open(OrderProductTypePage)
    expect(page.hasSlicing).toBe(false)
    await page.onExchangeChange(futures)
    page.OnEnabledOrderSlicing(true)
    expect(await isSlicingOn(futures)).toBe(false)
    await page.saveUpdatedOrderPreference()
    expect([await isSlicingOn(futures), await isSlicingOn(c.C_V_BSE_DERIVATIVES)]).toEqual([true, true])
  })

  test('preferences that cannot be read do not look like defaults', async () => {
    g.User.userPreference = g.User.savedUserPref = undefined
    server.status = 500
    expect((await open(OrderProductTypePage)).form.state).toBe('failed')
  })
})

describe('market protection', () => {
  test.each<[string, (page: OrderProtectionPage) => unknown, string | number]>([
    ['unchanged', () => {}, 3],
    ['stepped', (page) => page.plusminus('plus'), '4.00'],
    ['stepped to the top', (page) => [page.setProtection('99.5'), page.plusminus('plus')], '99.99'],
    ['stepped to the bottom', (page) => [page.setProtection('0.5'), page.plusminus('minus')], '0.00'],
    ['too high', (page) => ['5', '150'].map(page.setProtection), 3],
    ['emptied', (page) => ['5', '', '.'].map(page.setProtection), '5.00'],
    ['reset', (page) => [page.setProtection('5'), page.resetProtection()], 3],
  ])('going back saves once: %s', async (_, change, protectionPerc) => {
    store({ sOrder: '{"productType":"MTF","protectionPerc":3,"other":1}' })
    const page = await open(OrderProtectionPage)
    change(page)
    await Promise.all([page.goBack(), page.goBack()])
    expect(JSON.parse(lastSent().sOrder)).toEqual({ productType: 'MTF', protectionPerc, other: 1 })
    expect([server.asked.length, back.mock.calls.length]).toEqual([1, 1])
  })

  test('a failed save is reported and not kept as saved', async () => {
    store({ sOrder: 'broken' })
    const page = await open(OrderProtectionPage)
    page.plusminus('plus')
    server.status = 500
    await page.goBack()
    expect([said.mock.calls, g.User.userPreference?.sOrder]).toEqual([[[failure]], 'broken'])
  })
})
