import { g } from '@/core/state'
import { loginData } from '@/services/records/login'

/** For tests: a login waits for its second step. Returns the first one's reply. */
export const registered = (data: object = {}) =>
  (g.User.registerresponse = { status: 'success', data: loginData({ register_token: 'R', ...data }) })

/** For tests: a session as the gateway grants it. */
export const granted = (userId: string, data: object = {}) => ({
  status: 'success',
  data: {
    user_id: userId,
    alias_id: '',
    user_name: `Name of ${userId}`,
    login_time: '2025-Jun-27 09:14:05',
    access_token: `A.${userId}`,
    session_token: `S.${userId}`,
    mpin_enabled: 1,
    mpinInvalidAttempt: 2,
    fingerprint_enabled: 0,
    ptnType: 'TOTP_OPT',
    totp_enabled: false,
    others: {
      feedToken: `B.${userId}`,
      broadcastSocket: 'ws://feed',
      messageSocket: 'http://messages/',
      templateId: 'TOLV',
      loginMode: 1,
      groupId: 'RETAIL',
      groupCode: '1',
      userCode: '1001',
      userStatus: 'ACTIVE',
      managerIP: '127.0.0.1',
      managerVersion: '10005',
      loginAllowed: 15,
      viewAllowed: 31,
      marginPlusAllowed: 15,
      trailingStopLossAllowed: 3,
      exchanges: ['NSE_EQ', 'NSE_FO'],
      broadcastExchanges: 'NSE_EQ,NSE_FO',
      productTypes: ['INTRADAY', 'DELIVERY', 'MARGIN', 'CARRYFORWARD', 'COVER', 'BRACKET'],
      exchangeProductTypes: { NSE_EQ: ['DELIVERY', 'MARGIN'], NSE_FO: ['INTRADAY', 'CARRYFORWARD'] },
      dynamicProductTypes: [],
      facilities: { orderslicing: '1', MUTUALFUND: '1' },
      marketProtection: { '1': '500' },
      gtdDays: 45,
      maxOrderSlices: 20,
      maxFundAmount: { add: '1000000.00' },
      poa: false,
      edisForMtf: false,
      dpDetails: [],
      participants: { nseEq: 'P1', nseDerv: '', nsx: '', bse: '' },
    },
    ...data,
  },
})
