import { h } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { later, route, routeNames } from '@/ui/stack'
import * as screens from './screen-names'

/** Screens that menus, links and other screens open by name, and what they are called. */
const titles: Record<string, string> = {
  [c.C_S_PAGE_ROUTE_TOTP]: 'Authenticator',
  [c.C_S_PAGE_ROUTE_REGISTER]: 'Registration',
  [c.C_S_PAGE_ROUTE_FORGOT_PASSWORD]: 'Forgot password',
  [c.C_S_PAGE_ROUTE_CHANGEPASSWORD]: 'Change password',
  [c.C_S_PAGE_ROUTE_FINGERPRINT_ENABLE]: 'Fingerprint login',
  [c.C_S_PAGE_ROUTE_HOME]: 'Guest access',
  [c.C_S_PAGE_ROUTE_MARKETMAIN]: 'Markets',
  [c.C_S_PAGE_ROUTE_TRANSACTION]: 'Orders',
  [c.C_S_PAGE_ROUTE_PORTFOLIO]: 'Portfolio',
  [c.C_S_PAGE_ROUTE_SETTING]: 'Settings',
  [screens.forgotMpinScreen]: 'Forgot M-PIN',
  [screens.forgotUserIdScreen]: 'Forgot user ID',
  [screens.linksScreen]: 'Links',
  [screens.profileScreen]: 'Profile',
  [screens.needHelpScreen]: 'Help',
  [screens.branchListScreen]: 'Branches',
  [screens.noticesScreen]: 'Notices',
  [screens.apiTesterScreen]: 'API tester',
  [screens.diagnosticsScreen]: 'Diagnostics',
  [screens.hubScreen]: 'Notifications',
  [screens.orderTicketScreen]: 'Order',
  'addendum-and-notice-summary': 'Notices',
  'add-scrip-ordercart': 'Order cart',
  'advance-chart-iq': 'Chart',
  edissummary: 'Authorise holdings',
  fundsadd: 'Add funds',
  fundsmain: 'Funds',
  'iframe-container': 'Web page',
  indexviewdetails: 'Index',
  invitefriends: 'Invite friends',
  managealerts: 'Price alerts',
  messages: 'Messages',
  'mf-mandate': 'Mutual fund mandates',
  mfschemeinfo: 'Fund',
  'option-chain': 'Option chain',
  'order-cart': 'Order baskets',
  'qr-scan': 'Scan QR code',
  scripinfo: 'Quote',
  'select-scrip-ordercart': 'Order cart',
  setalerts: 'Price alert',
  'spread-orderentry': 'Spread order',
  'sso-links': 'Other services',
  'uatenvionment-setting': 'Server',
}

/** The places of the main screens in the tab bar. */
const tabs: Record<string, number> = {
  [c.C_S_PAGE_ROUTE_MARKETMAIN]: 2,
  [c.C_S_PAGE_ROUTE_TRANSACTION]: 3,
  [c.C_S_PAGE_ROUTE_PORTFOLIO]: 4,
}

const laterTab = (title: string, tab: number) => async () => {
  const { default: Page } = await import('./tabs/coming-tab.page.vue')
  return { default: () => h(Page, { title, tab }) }
}

/**
 * Announces a plain page for each of them that no folder has announced. Called once all folders have, so that a screen
 * that exists always wins.
 */
export function announceComingScreens() {
  const built = new Set(routeNames())
  for (const [name, title] of Object.entries(titles)) {
    const tab = tabs[name]
    if (!built.has(name)) route(name, tab ? laterTab(title, tab) : later(title))
  }
}
