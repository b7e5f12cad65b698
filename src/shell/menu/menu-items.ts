import { clsConstants as c } from '@/core/constants'
import { flag, id, maybe, record, text, type Read } from '@/core/kinds'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { offersOrderCarts } from '@/exchange/permissions'

/** One entry of the broker's menu file. Some ids are rendered or handled specially. */
export const menuItem = record({
  id,
  displayName: text,
  iconUrl: text,
  /** A screen's name, or an outside address when `isUrl` is 1. */
  menuUrl: text,
  isUrl: id,
  /**
   * For outside addresses: 1 the phone's browser, 2 the in-app browser, anything else a frame in the app. For the contact
   * page none means 1.
   */
  openMode: maybe(id),
  /** With mode 2: as a tab of the phone's browser. */
  newBrowser: flag,
  /** 2: not for guests. */
  guestMode: id,
})
export type DynamicMenuItem = Read<typeof menuItem>

export const FUNDS = 2
export const EDIS = 3
export const NOTIFICATIONS = 4
export const HELP = 5
export const USAGE_GUIDE = 6
export const CONTACT = 7
export const INVITATION = 8
export const FONT_SIZE = 11
export const LOGOUT = 12
export const RATE_US = 13
export const BACK_TO_HOST = 14
export const PLEDGE = 19

const LINKS = 9
const SINGLE_SIGN_ON = 10
const MUTUAL_FUNDS = 41
const NOTICES = 42

const firstDepositoryIsNsdl = () => g.User.DPDetails[0]?.sDepository === c.C_S_EDIS_ODRREQ_DEPOSITORY_NSDL

/** Conditions of the entries that only some users or brokers get. All other entries are always shown. */
const conditions: Record<number, () => boolean> = {
  [EDIS]: () => !g.User.isGuestUser && (firstDepositoryIsNsdl() ? settings.nsdlMultiIsin : !g.User.POAStatus),
  [USAGE_GUIDE]: () => Boolean(settings.guides?.usageguide),
  [INVITATION]: () => settings.showsInvitation,
  [BACK_TO_HOST]: () => g.isSdkMode,
  [LINKS]: () => settings.showsLinks,
  [SINGLE_SIGN_ON]: () => settings.showsSingleSignOnLinks,
  [PLEDGE]: () => String(g.User.ClientFacilityTemplate.getItem(c.C_V_MENU_PLEDGE)) === '1',
  [MUTUAL_FUNDS]: () => g.mfAllowed,
  [NOTICES]: () => settings.showsNotices,
}

export const checkOrdercartFlag = (items: readonly DynamicMenuItem[]) =>
  items.filter(({ menuUrl }) => menuUrl !== '/order-cart' || offersOrderCarts())

/** Returns the entries that the current user sees. */
export const visibleItems = (items: readonly DynamicMenuItem[]) =>
  checkOrdercartFlag(items).filter(({ id }) => conditions[id]?.() ?? true)

const screen = (itemId: number, displayName: string, iconUrl: string, menuUrl = '', guestMode = 1) => ({
  id: itemId,
  displayName,
  iconUrl,
  menuUrl,
  guestMode,
  isUrl: 0,
  openMode: 0,
  newBrowser: false,
})

/** Shown until the broker's menu file has arrived. */
export const builtInMenu: DynamicMenuItem[] = [
  screen(FUNDS, 'Funds', 'wallet-outline', '/fundsmain', 2),
  screen(NOTIFICATIONS, 'Notifications', 'notifications-outline', '/recommendation'),
  screen(1, 'Settings', 'settings-outline', '/settings'),
  screen(FONT_SIZE, 'Text size', 'text-outline'),
  screen(HELP, 'Help', 'help-circle-outline', '/needhelp'),
  screen(CONTACT, 'Contact us', 'call-outline'),
  screen(LOGOUT, 'Logout', 'log-out-outline'),
]
