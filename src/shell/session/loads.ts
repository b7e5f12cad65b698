import { logError } from '@/core/log'
import type { clsUser } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AlertEngineService } from '@/services/alerts'
import { RestApiService } from '@/services/authentication'
import { nonTransactionService } from '@/services/reference-data'
import { TransactionService } from '@/services/transaction'
import type { ApiResponse } from '@/services/gateway'
import { storeHoldings } from '../public/holdings'

// What a session brings along for its screens. Each load stands alone, writes its own part of the session and shows
// nothing; one that fails leaves that part as it was.

/** What comes after the session has ended is dropped: nobody is left who may see it. */
async function load<Reply>(
  method: string,
  ask: () => Promise<Reply>,
  keep: (reply: Reply, user: clsUser) => void,
) {
  const { sessionId } = g.User
  try {
    const reply = await ask()
    if (g.User.sessionId === sessionId) keep(reply, g.User)
  } catch (error) {
    logError('AuthenticationService', method, error)
  }
}

/** For the calls that mark their success in the usual way. */
const loadData = <Data>(
  method: string,
  ask: () => Promise<ApiResponse<Data>>,
  keep: (data: Data, user: clsUser) => void,
) =>
  load(method, ask, ({ status, data }, user) => {
    if (status === 'success' && data) keep(data, user)
  })

/** Once per session: a screen that loads the holdings anew keeps its own. */
export async function getHoldingsData() {
  if (g.User.Holding.length) return
  await load(
    'getHoldingsData',
    () => TransactionService.getHoldingsDataForWatchList(),
    (reply) => {
      if (reply.status !== 'Success' && reply.status !== 1) return
      storeHoldings(reply.data ?? reply.result ?? [], { availableOnly: false })
    },
  )
}

export const getUserProfileData = () =>
  loadData('getUserProfileData', RestApiService.getProfileResponse, (profile, user) => {
    user.email = profile.email
    user.mobile = profile.mobile_no
    user.PAN = profile.pan
    user.address = profile.address
    user.bankdetails = profile.bank_details
    user.profileDPDetails = profile.dp_details ?? []
    user.WAProductAllowed = profile.productAllowed || 4
    user.profileMFDetails = profile.mf_details
  })

export const getAllCartDetails = () =>
  loadData('getAllCartDetails', TransactionService.getAllOrdercarts, (carts, user) => {
    user.allOrdercartList = carts
  })

export const getEQSIPSettingDetails = () =>
  loadData('getEQSIPSettingDetails', TransactionService.getEQSIPSettingDetails, (details, user) => {
    user.eqsipSettingDetails = details
  })

export const getEQSIPScripMaster = () =>
  loadData('getEQSIPScripMaster', TransactionService.getEQSIPScripMaster, (master, user) => {
    user.eqsipScripMaster = master
  })

export const getIntropDetails = () =>
  loadData('getIntropDetails', TransactionService.getIntropConfiguration, (details, user) => {
    user.interopSettingDetails = details
  })

/** The client's price alerts, where the broker offers them. */
export async function getPriceAlerts() {
  if (!settings.showsPriceAlerts) return
  await loadData('getPriceAlerts', AlertEngineService.getScripAlerts, (alerts) => {
    g.scripAlertsList = alerts
  })
}

/** Adds the balance to what the funds screens keep in the same record. */
export async function getBalanceInfo() {
  const user = g.User
  try {
    const reply = await RestApiService.getUserBalanceResponse()
    if (reply.status === 'success' && reply.data) user.fundsDetails = { ...reply.data, ...user.fundsDetails }
    return reply
  } catch (error) {
    logError('AuthenticationService', 'getBalanceInfo', error)
    throw error
  }
}

/** Resolves with true when notices wait for the client's answer; else it rejects with false. */
export async function getAddendumAndNotices(): Promise<true> {
  let waiting = false
  await loadData(
    'getAddendumAndNotices',
    () => nonTransactionService.getAddendumAndNotices(g.loginType),
    (notices) => {
      waiting = notices.length > 0
      if (waiting) g.addendumAndNotices = notices
    },
  )
  if (!waiting) throw false
  return true
}

/** Everything that a fresh session loads beside its first screen. */
export function startLoads() {
  for (const begin of [
    getHoldingsData,
    getUserProfileData,
    getAllCartDetails,
    getEQSIPSettingDetails,
    getEQSIPScripMaster,
    getIntropDetails,
  ])
    void begin()
  getBalanceInfo().catch(() => undefined)
}
