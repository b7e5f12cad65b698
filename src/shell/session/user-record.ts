import { clsConstants } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import type { clsUser } from '@/core/records'
import { g } from '@/core/state'
import type { LoginData } from '@/services/records'

/** The id under which a user's watchlists and preferences are synced. */
export const syncIdOf = (userId: string) => `${userId}_${g.ComId}${g.SubComId && `-${g.SubComId}`}`

const dictionary = <T>(entries: Record<string, T>, keyOf = (key: string) => key) => {
  const made = new Dictionary<T>()
  for (const [key, value] of Object.entries(entries)) made.Add(keyOf(key), value)
  return made
}

/** The exchange rules derive these themselves. */
const derivedProducts: string[] = [
  clsConstants.C_S_PRODUCTTYPE_MARGIN_TEXT,
  clsConstants.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT,
]

/** Copies a login reply into the user record. Missing fields are emptied, so nothing of a previous session remains. */
export function fillUser(user: clsUser, data: LoginData) {
  const { others } = data
  const { gtdDays = 0, participants, productTypes } = others
  const userId = data.user_id.trim() || user.userId
  Object.assign(user, {
    userId,
    aliasID: data.alias_id,
    userName: data.user_name,
    loginTime: data.login_time,
    sessionId: data.access_token,
    ptnType: data.ptnType,
    APPSyncID: syncIdOf(userId),
    isGuestUser: false,
    registerresponse: undefined,
    OCToken: others.feedToken,
    broadcastSocketUrl: others.broadcastSocket,
    messageSocketUrl: others.messageSocket,
    SITemplateId: others.templateId,
    LoginMode: others.loginMode,
    groupId: others.groupId,
    groupCode: others.groupCode,
    userCode: others.userCode,
    userStatus: others.userStatus,
    managerIP: others.managerIP,
    managerVersion: others.managerVersion || clsConstants.C_S_MANAGER_VER_10005,
    loginAllowed: others.loginAllowed,
    viewAllowed: others.viewAllowed,
    marginPlusAllowedVal: others.marginPlusAllowed,
    TSLAllowed: others.trailingStopLossAllowed,
    exchangesList: others.exchanges,
    bcastExchangeAllowed: others.broadcastExchanges,
    productTypesList: productTypes,
    exchangeWiseProductTypes: others.exchangeProductTypes,
    dynamicproductTypes: others.dynamicProductTypes,
    OEProductString: productTypes.filter((product) => !derivedProducts.includes(product)),
    ClientFacilityTemplate: dictionary(others.facilities, (code) => code.toUpperCase()),
    marketProtPercList: dictionary(others.marketProtection),
    GTDDays: gtdDays,
    GTDConfigDetails: gtdDays > 0 ? [{ days: gtdDays }] : '',
    maxOrderSlices: others.maxOrderSlices,
    maxFundAmount: others.maxFundAmount,
    POAStatus: others.poa,
    EdisForMTF: others.edisForMtf,
    DPDetails: others.dpDetails,
    nseEqParticipantID: participants.nseEq,
    nseDervParticipantID: participants.nseDerv,
    nsxParticipantID: participants.nsx,
    bsePartType: participants.bse,
  } satisfies Partial<clsUser>)
}
