interface MenuItem {
  id: number
  displayName: string
  iconUrl: string
  menuUrl: string
  /** 1: an outside address, opened as `openMode` says (1 system browser, 2 in-app browser, else a frame). */
  isUrl: 0 | 1
  openMode: number
  newBrowser: boolean
  /** 2: only for registered users. */
  guestMode: 1 | 2
}

const screen = (
  id: number,
  displayName: string,
  icon: string,
  route: string,
  guestMode: 1 | 2 = 1,
): MenuItem => ({
  id,
  displayName,
  iconUrl: `${icon}-outline`,
  menuUrl: route && `/${route}`,
  isUrl: 0,
  openMode: 0,
  newBrowser: false,
  guestMode,
})

/** A page of ours that opens in a frame of the app. */
const framed = (id: number, displayName: string, icon: string, page: string): MenuItem => ({
  ...screen(id, displayName, icon, ''),
  menuUrl: `{http}/pages/${page}`,
  isUrl: 1,
})

const REGISTERED = 2

/** The side menu. The app knows some ids and draws or handles them in its own way; plain items count from 50. */
export const menu: readonly MenuItem[] = [
  screen(2, 'Funds', 'wallet', 'fundsmain', REGISTERED),
  screen(50, 'Order carts', 'basket', 'order-cart', REGISTERED),
  screen(51, 'Price alerts', 'alarm', 'managealerts', REGISTERED),
  screen(4, 'Notifications', 'notifications', 'recommendation'),
  screen(52, 'Messages', 'mail', 'messages', REGISTERED),
  screen(55, 'Calculators', 'calculator', 'calculators'),
  screen(3, 'Authorise holdings', 'shield-checkmark', 'edissummary', REGISTERED),
  screen(19, 'Pledge shares', 'lock-closed', '', REGISTERED),
  screen(57, 'Mutual funds', 'contrast', 'mutualfund', REGISTERED),
  screen(41, 'Mutual fund mandates', 'repeat', 'mf-mandate', REGISTERED),
  screen(42, 'Notices', 'document-text', 'addendum-and-notice-summary', REGISTERED),
  screen(10, 'Other services', 'apps', 'sso-links', REGISTERED),
  screen(53, 'Scan QR code', 'qr-code', 'qr-scan', REGISTERED),
  screen(1, 'Settings', 'settings', 'settings'),
  screen(11, 'Text size', 'text', ''),
  screen(8, 'Invite friends', 'gift', 'invitefriends', REGISTERED),
  screen(9, 'Links', 'link', 'links'),
  framed(56, 'Market holidays', 'calendar', 'holidays?uid={UID}'),
  screen(54, 'Branches', 'business', 'branch-list'),
  screen(5, 'Help', 'help-circle', 'needhelp'),
  screen(6, 'Usage guide', 'book', ''),
  screen(7, 'Contact us', 'call', ''),
  screen(13, 'Rate this app', 'star', ''),
  screen(12, 'Sign out', 'log-out', ''),
]
