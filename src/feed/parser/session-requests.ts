import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { operation } from './operation'
import { field, messageText, request, session, template, tenant } from './request-text'

export const createLoginRequest = operation('createLoginRequest', (channelId: string) => {
  const code =
    channelId === c.C_S_CHANNEL_BROADCAST ? c.C_V_MSGCODES_LOGINREQUEST : c.C_S_MSGCODE_SOCKETLOGINREQUEST
  const password = settings.feedLoginByToken
    ? [field(c.C_V_TAG_PWD_TYPE, c.C_S_ENCYP_TYPE_TOKEN), field(c.C_S_TAG_PWD, g.User.sessionId)]
    : [field(c.C_S_TAG_PWD, '')]
  return messageText(code, [
    field(c.C_S_TAG_USERID, g.User.userId),
    session(),
    field(c.C_S_TAG_GROUPID, clsTradingMethod.Trim(g.User.groupId ?? '')),
    field(c.C_V_TAG_QUELTLOGONTAG, c.C_S_PELLOWLOGONTAG),
    field(c.C_S_TAG_CONNECTION_TYPE, c.C_S_CONNECTIONTYPE),
    tenant(),
    ...password,
    '', // this request alone ends with a delimiter
  ])
})

/** What the server does with the subscriptions while the app is in the background. */
const [suspend, resume] = [1, 2]
const pauseOrResume = (name: string, what: number) =>
  request(name, c.C_S_MSGCODE_PAUSERESUME_REQUEST, () => [tenant(), field(c.C_S_TAG_OPERATIONTYPE, what)])
export const createAppSuspendRequest = pauseOrResume('createAppSuspendRequest', suspend)
export const createAppResumeRequest = pauseOrResume('createAppResumeRequest', resume)

const sixHexDigits = () =>
  Math.floor(Math.random() * 0x1000000)
    .toString(16)
    .padStart(6, '0')

export const createAppHeartBeatRequest = request(
  'createAppHeartBeatRequest',
  c.C_S_MSGCODE_APP_HEARTBEAT_REQUEST,
  () => [
    field(c.C_V_TAG_USERID, g.User.userId),
    field(
      c.C_S_MSGCODE_APP_HEARTBEAT_REQUESTID,
      `${parseInt(g.ComId, 10)}_${g.User.userId}${sixHexDigits()}`,
    ),
  ],
)

export const createKeepAliveRequest = request(
  'createKeepAliveRequest',
  c.C_V_MSGCODES_KEEPALIVE_REQUEST,
  () => [session()],
)

export const createMarketStatusRequest = request(
  'createMarketStatusRequest',
  c.C_V_MSGCODES_MARKETSTATUS_REPONSE,
  () => [session(), template()],
)
