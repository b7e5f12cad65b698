import type { BrowserService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { faults, safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { filledIn, themeLetter, userPlaceholders } from '@/market/links/link-placeholders'
import { EncodeToBase64 } from './encoders'
import { readDate } from './read-date'

/** The address of the broker's pledge page, with `extra` after the session's fields; "" when none is configured. */
export function pledgePageAddress(extra: [key: string, value: string | number][] = []) {
  if (!settings.webTradingUrl) return ''
  const user = g.User
  const query = [
    ['UserId', user.userId],
    ['GroupId', user.groupId.trim()],
    ['Product', c.C_S_PLEDGE_PRODUCT],
    ['ManagerIP', user.managerIP],
    ['DealerCode', user.userCode],
    ['GroupCode', user.groupCode],
    ['theme', themeLetter()],
    ['SessionId', user.OCToken],
    ...extra,
  ]
    .map((pair) => pair.join('='))
    .join('&')
  const page = settings.webTradingUrl + c.C_S_PLEDGE_PELLOW_PAGE
  return `${page}?type=${c.C_V_PLEDGE_TYPE}&enct=${EncodeToBase64(query)}`
}

/** Opens the broker's page on which holdings are pledged. */
export const pledgeBrowserRequest = (browser: typeof BrowserService) =>
  safely('clsCommonMethod', 'pledgeBrowserRequest', undefined, () => {
    const address = pledgePageAddress()
    if (address) void browser.openBrowser('', address, 1)
  })

/** A payment page's address with its query encoded; nothing while the broker's link mode is not 1. */
export function createPGURL(extra: string, url: string, modeName = '') {
  try {
    if (g.PellowPGQSMode !== 1) return undefined
    const [base = '', query = ''] = url.split('?')
    const plain = extra ? `${query}&${extra}` : query
    return `${base}?enct=${EncodeToBase64(plain)}&${modeName || 'Mode'}=1`
  } catch (error) {
    faults.report({ cls: 'CommonMethods', method: 'createPGURL', error })
    return undefined
  }
}

/** A configured link with its placeholders filled from the session; those of an order stay as they are. */
export const createDynamicUrl = (link: string) => filledIn(link ?? '', userPlaceholders())

/** The broker's banners for a guest or a client; those of the menu are its own. */
export function getPromotionalData() {
  const mode = g.User.isGuestUser ? 'guest' : 'register'
  return settings.banners.filter((banner) => banner.mode === mode && banner.type !== 'menu')
}

/** Is the advertisement due? */
export const openAdvertisement = (banners: unknown[] | undefined) =>
  safely('CommonMethods', 'openAdvertisement', false, async () => {
    if (!banners?.length) return false
    if (g.User.isGuestUser) return true
    const fresh = g.User.freshLoggedInUser
    if (settings.bannerMode === '1') return true
    if (settings.bannerMode === '2') return fresh || lastLoginWasBeforeToday()
    return settings.bannerMode === '3' && fresh
  })

function lastLoginWasBeforeToday() {
  const last = readDate(g.User.lastLoginTime)
  return last !== undefined && last.getTime() < new Date().setHours(0, 0, 0, 0)
}
