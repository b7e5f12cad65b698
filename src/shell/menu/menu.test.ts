// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { browser } from '@/platform/browser'
import { http, type HttpReply } from '@/platform/http'
import { TransactionService } from '@/services/transaction'
import { AdvancedDetails } from './advanced-details'
import { ContactPopup, entriesOf } from './contact-popup'
import { MenuFiles } from './menu-files'
import { builtInMenu, menuItem, visibleItems, type DynamicMenuItem } from './menu-items'
import { invitation } from './rating-popup'
import { SideMenu } from './side-menu'

const { go, showAlert, showAlertForGuestUser, showAtTop } = vi.hoisted(() => ({
  go: vi.fn(),
  showAlert: vi.fn(),
  showAlertForGuestUser: vi.fn(),
  showAtTop: vi.fn(),
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), go, goByName: go }))
vi.mock('@/core/dialogs', () => ({
  AlertService: { showAlert, showAlertForGuestUser },
  toastservice: { showAtTop },
}))

const item = (id: number, more: Partial<DynamicMenuItem> = {}): DynamicMenuItem => ({
  id,
  displayName: `Item ${id}`,
  iconUrl: '',
  menuUrl: `/screen${id}`,
  isUrl: 0,
  openMode: 0,
  guestMode: 1,
  newBrowser: false,
  ...more,
})
const [edis, cart] = [item(3), item(50, { menuUrl: '/order-cart' })]

beforeEach(() => {
  for (const mock of [go, showAlert, showAlertForGuestUser, showAtTop]) mock.mockReset()
  g.User = new clsUser()
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_ORDERCART', 'on')
})

test.each([
  ['a power of attorney', true, 'CDSL', '', [50]],
  ['none', false, 'CDSL', '', [3, 50]],
  ['none, shares with NSDL', false, 'NSDL', '', [50]],
  ['none, shares with NSDL, one authorisation each', false, 'NSDL', 'false', []],
  ['none, shares with NSDL, several at once', false, 'NSDL', 'True', [3, 50]],
  ['a power of attorney, shares with NSDL, several at once', true, 'NSDL', 'True', [3, 50]],
])('authorisations and carts for a client with %s', (_, POAStatus, sDepository, several, ids) => {
  Object.assign(g.User, { POAStatus, DPDetails: [{ sDepository }] })
  if (several) g.dConfigMaster.Add('APP_MULTI_ISIN_NSDL', several)
  expect(visibleItems([edis, cart]).map(({ id }) => id)).toEqual(ids)
})

test('carts only where the broker offers them by exactly this word', () => {
  g.dConfigMaster.Add('APP_ORDERCART', 'TRUE')
  expect(visibleItems([cart])).toEqual([])
})

test('a guest is stopped where an account is needed, and only there', () => {
  g.User.isGuestUser = true
  const menu = make(SideMenu)
  void menu.openMenu(item(51, { guestMode: 2 }))
  expect([go.mock.calls.length, showAlertForGuestUser.mock.calls[0]?.[0]]).toEqual([0, 'Sorry'])
  void menu.openMenu(item(52))
  expect(go).toHaveBeenCalledExactlyOnceWith('/screen52')
  expect(ParamService.dynamicMenu?.displayName).toBe('Item 52')
})

test('an outside page opens in the app with its placeholders filled', () => {
  g.User.userId = 'ZOLT01'
  void make(SideMenu).openMenu(item(60, { isUrl: 1, menuUrl: 'https://broker.example/?u={UID}' }))
  expect(go).toHaveBeenCalledWith('iframe-container', {
    url: 'https://broker.example/?u=ZOLT01',
    menuName: 'Item 60',
  })
})

test.each([
  ['there are none', { status: 1, data: [] }, 1],
  ['they could not be read', { status: 0 }, 0],
])('no holdings to pledge, because %s', async (_, reply, alerts) => {
  vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockResolvedValue(reply as never)
  await make(SideMenu).pledgeRequest()
  expect(showAlert).toHaveBeenCalledTimes(alerts)
})

test.each([
  ['', 'Fund transfer amount cannot be 0. Please try again with a different value!'],
  ['00', 'Fund transfer amount cannot be 0. Please try again with a different value!'],
  ['12.5', 'Special Characters are not allowed in Add Funds'],
  ['1,000', 'Special Characters are not allowed in Add Funds'],
  ['5000', undefined],
])('adding the amount "%s"', (amount, complaint) => {
  const menu = make(SideMenu)
  menu.amount = amount
  expect(menu.validateAddFunds()).toBe(!complaint)
  expect(showAlert.mock.calls[0]?.[0]).toBe(complaint)
})

test.each([
  ['the file', [item(12), null, 'x', []], [item(1)], [item(12)], [item(12)]],
  ['the stored copy', [null], [null, item(1)], [item(1)], [null, item(1)]],
  ['both, leaving none', [null], [7], builtInMenu, [7]],
])('menu entries that are not records are dropped from %s', async (_, file, stored, shown, storedAfter) => {
  const request = vi.spyOn(http, 'request').mockResolvedValue({ ok: true, body: file } as HttpReply<never>)
  await LocalStorageService.setItem(c.LOCAL_STORAGE_DYNAMIC_MENU, stored)
  const files = new MenuFiles()
  await files.updateDynamicMenu()
  expect(files.allItems).toEqual(shown)
  expect(await LocalStorageService.getItem(c.LOCAL_STORAGE_DYNAMIC_MENU)).toEqual(storedAfter)
  request.mockRestore()
})

test('the details for the help desk show only the end of the device id', () => {
  d.DeviceUDID = '0123456789abcdef'
  expect(new AdvancedDetails().rows).toContainEqual(['UDID', '••••cdef'])
})

test('a contact page for which the broker names no way opens in the phone’s browser', () => {
  const openOutside = vi.spyOn(browser, 'openOutside').mockResolvedValue()
  const menuUrl = 'https://broker.example/contact'
  void new ContactPopup().showContactBrokerPopUp(menuItem({ isUrl: 1, menuUrl }))
  expect(openOutside).toHaveBeenCalledExactlyOnceWith(menuUrl)
})

test('several numbers under one name', () => {
  expect(entriesOf({ name: 'Call us', type: 'tel', value: ' 022,1800 ' })).toEqual([
    { name: 'Call us 1', type: 'tel', value: '022' },
    { name: 'Call us 2', type: 'tel', value: '1800' },
  ])
  expect(entriesOf({ name: 'Fax', type: 'fax', value: '022' })).toEqual([])
})

test('five quick taps bring up the details for the help desk', () => {
  vi.useFakeTimers()
  const details = new AdvancedDetails()
  for (let tap = 0; tap < 6; tap++) details.showMeSocketDetails()
  expect(showAtTop.mock.calls.flat()).toEqual([
    ...[3, 2, 1].map((left) => `you are ${left} click away from advance feature.`),
    ...['Advance feature enabled now', 'Advance feature already enabled'],
  ])
  vi.advanceTimersByTime(20_000)
  expect(details.showAdvanceDiv).toBe(false)
  vi.useRealTimers()
})

test('the text of an invitation', () => {
  Object.assign(d, { AppName: 'Zolt', AppPackageName: 'app.zolt' })
  g.dConfigMaster.Add('APP_IOS_APP_ID', 'id1')
  expect(invitation()).toMatch(/Download from Google Play Store : https:\S+app\.zolt\S* App Store : \S+id1$/)
  g.dConfigMaster.Add('APP_STORE_LINK', 'https://broker.example/app')
  expect(invitation()).toMatch(/Download https:\/\/broker\.example\/app$/)
})

test('an empty entry among the banners does not blank the menu', () => {
  const banner = { type: 'menu', mode: 'register', img: 'a.png' }
  g.dConfigMaster.Add('APP_PROMOTIONAL_DATA', JSON.stringify([null, banner]))
  expect(make(SideMenu).promotionalData).toEqual([banner])
})
