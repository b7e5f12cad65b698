import { CommonMethods } from '@/core/common'
import { clsConstants } from '@/core/constants'
import { settings } from '@/core/settings'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import type { SavedUserRecord } from './records'
import { readRecord } from './stored-record'

// The clients who have logged in on this phone, one record each.

export const maxuserdetails = 5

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

/** True when the client last logged in before today; a time that can't be read counts as today. */
export function isFromEarlierDay(user: SavedUserRecord) {
  const last = lastLoginOf(user)
  return last !== undefined && last < new Date().setHours(0, 0, 0, 0)
}

/**
 * Where a client logs in: with M-PIN or finger when he has switched that on, unless the broker wants a full login
 * first on each day.
 */
export const loginRouteOf = (user: SavedUserRecord | undefined) =>
  user && hasQuickLogin(user) && !(settings.firstLoginOfDayIsFull && isFromEarlierDay(user))
    ? clsConstants.C_S_PAGE_ROUTE_MPIN
    : clsConstants.C_S_PAGE_ROUTE_LOGIN

/** Three seconds later, when the login is over, lets go of those who have not been here for the longest time. */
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

/** The token of the next quick login, in the clear; "" when the phone has none. */
export const sessionTokenOf = (user: SavedUserRecord | undefined) =>
  user?.session_token ? CommonMethods.generatetoken(user.session_token, 2) : Promise.resolve('')
