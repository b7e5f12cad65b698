import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { HttpService, isHttpFailure } from '@/core/http'
import { maybe, type Read } from '@/core/kinds'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { readReply, replyText, type ApiResponse } from '@/services/gateway'
import { guestData } from '@/services/records/login'
import { becomeGuest, rememberGuest } from '../session/guest-session'
import { readyToLogIn } from '../session/login'
import type { GuestUserRecord, SavedUserRecord } from '../session/records'
import { readRecord } from '../session/saved/stored-record'

export type GuestReply = ApiResponse<Read<typeof guestData> | undefined> & {
  result?: Pick<ApiResponse, 'message'>
}

const record = clsConstants.LOCAL_STORAGE_USER_DETAILS
const mustRegister = 'Please get registered to keep enjoying the app. Click here to register now!'
export const refusedText = 'Unable to do registration. Kindly try after some time.'

export const refusalOf = (reply: GuestReply) => (replyText(reply.result) && replyText(reply)) || refusedText

/** What every request about a guest carries. */
export const guestRequest = () => ({
  Type: 2,
  deviceType: g.applicationType,
  email: '',
  groupId: '',
  mobile: '',
  pluginData: d.GetPluginDetails(),
  templateId: g.User.guestTemplateId,
  userId: '',
  userType: 'G',
})

export const readGuestReply = (reply: unknown): GuestReply =>
  readReply(reply as ApiResponse | null, { data: maybe(guestData) })

export const askGateway = async (path: string, body: object) =>
  readGuestReply(
    await HttpService.postJson(
      g.VirtualDirectory,
      `${g.Authentication}${g.LocalComId}${g.versionId}/${path}`,
      body,
    ),
  )

/** Removes the previous guest's stored data. */
export async function forgetGuest() {
  await LocalStorageService.remove(record)
  await LocalStorageService.setItem('PROFILE_PICTURE', '')
}

/** Logs a guest in with the token of the host app. */
export async function doSSOGuestLogin(token: string) {
  await Promise.all([forgetGuest(), readyToLogIn()])
  const body = { ...guestRequest(), hashCode: '', isSDKLogin: true, token, login_type: 'TP_TOKEN' }
  const reply = await askGateway('doSSOGuestLogin', body)
  if (reply.status === 'success') return setGuestLoginData(reply)
  const text = refusalOf(reply)
  toastservice.showAtBottom(text)
  throw text
}

/** Starts the guest's session, unless a registered user is stored on this phone. */
export async function setGuestLoginData(reply: GuestReply) {
  const { user_id, access_token, isFreshGuestUser } = reply.data ?? guestData({})
  const known = isFreshGuestUser
    ? undefined
    : readRecord<GuestUserRecord | SavedUserRecord>(await LocalStorageService.getItem(record))
  if (known && !('guestMode' in known)) {
    toastservice.showAtBottom(mustRegister)
    throw { message: mustRegister, errorCode: 'e-406' }
  }
  await becomeGuest(user_id, access_token)
  if (known) toastservice.showAtBottom(replyText(reply))
  else {
    await rememberGuest(user_id.trim(), access_token)
    if (!isFreshGuestUser) await LocalStorageService.remove(clsConstants.LOCAL_STORAGE_GLOBAL_PROFILE)
  }
  return reply
}

export const bodyOf = (error: unknown) =>
  isHttpFailure(error) ? (error.error as Partial<GuestReply>) : undefined
