import { CommonMethods } from '@/core/common'
import { clsConstants } from '@/core/constants'
import { settings } from '@/core/settings'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import type { SavedUserRecord } from '../records'
import { readRecord } from './stored-record'

// The users who have logged in on this phone, one stored record each.

const maxuserdetails = 5

const prefix = `${clsConstants.LOCAL_STORAGE_USER_DETAILS}_`

export const savedUser = async (userId: string) =>
  readRecord<SavedUserRecord>(await LocalStorageService.getItem(prefix + userId))

export const savedUsers = async () =>
  (await LocalStorageService.getMatchKey(prefix))
    .map((value) => readRecord<SavedUserRecord>(value))
    .filter((record) => record !== undefined)

export const saveUser = (record: SavedUserRecord) =>
  LocalStorageService.setObject(prefix + record.userId, record)

export const forgetUser = (userId: string) => LocalStorageService.remove(prefix + userId)

export const lastLoginOf = ({ LastLoginTime }: Pick<SavedUserRecord, 'LastLoginTime'>) =>
  clsTradingMethod.convertToDateTime(LastLoginTime)?.getTime()

export const hasQuickLogin = (user: Partial<SavedUserRecord> | undefined) =>
  user?.MPINEnable === 'Y' || user?.Fingerprint === 'Y'

/** True when the user last logged in before today. An unreadable time counts as today. */
export function isFromEarlierDay(user: SavedUserRecord) {
  const last = lastLoginOf(user)
  return last !== undefined && last < new Date().setHours(0, 0, 0, 0)
}

/**
 * Returns the user's login screen: the M-PIN screen if a quick login is set up, unless the broker requires a full login
 * first each day.
 */
export const loginRouteOf = (user: SavedUserRecord | undefined) =>
  user && hasQuickLogin(user) && !(settings.firstLoginOfDayIsFull && isFromEarlierDay(user))
    ? clsConstants.C_S_PAGE_ROUTE_MPIN
    : clsConstants.C_S_PAGE_ROUTE_LOGIN

/** Removes the least recently used accounts beyond the limit. Delayed, so that it does not slow the login. */
export function checkUserList() {
  setTimeout(() => {
    prune().catch(() => undefined)
  }, 3000)
}

async function prune() {
  const users = await savedUsers()
  const oldestFirst = users.sort((one, other) => (lastLoginOf(one) ?? 0) - (lastLoginOf(other) ?? 0))
  const tooMany = Math.max(0, users.length - maxuserdetails)
  await Promise.all(oldestFirst.slice(0, tooMany).map(({ userId }) => forgetUser(userId)))
}

/** Returns the decrypted token for the next quick login, or "" when none is stored. */
export const sessionTokenOf = (user: SavedUserRecord | undefined) =>
  user?.session_token ? CommonMethods.generatetoken(user.session_token, 2) : Promise.resolve('')
