import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { clsOnlineMessage } from '../records'
import { operation } from './operation'

/** Without an authentication code the server has refused the logon, and the notice stays empty. */
export const processLogonResponse = operation(
  'processLogonResponse',
  (message: string, channelId: string) => {
    const notice = new clsOnlineMessage()
    const fields = clsTradingMethod.LookUp(message)
    if (!fields.getItem(c.C_S_TAG_AUTHCODE)) return notice
    // A market status with a code of its own may follow.
    notice.MsgCode = clsTradingMethod.FindValue(message, c.C_S_TAG_MSGCODE)
    notice.MsgData = ` ${channelId} ${g.dMsgMaster.getItem('KXQT98') ?? ''}`
    notice.MsgTime = clsTradingMethod.GetCurrentTime()
    notice.MsgCategory = c.C_S_MSGCAT_ACK
    notice.OrderSide = c.C_S_MSGCAT_LOGIN
    return notice
  },
)
