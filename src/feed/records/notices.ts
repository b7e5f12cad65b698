/** Something that the feed has to tell the user: a new record each time. */
export class clsOnlineMessage {
  declare MsgCode?: number | string
  MsgData = ''
  MsgTime = ''
  MsgCategory = ''
  OrderSide = ''
  SubMsgCategory = ''
  AlertMode = 0
  AlertSubject = ''
  /** The text with its line break as markup. */
  AlertMsgData = ''
  AlertTriggerCondition = ''
  OrderType = 0
}

export class clsMarketStatusResponse {
  /** The broadcast server's whole message, or "1=1|2=0|…" from the gateway. */
  ResponseString = ''
  /** `C_S_STREAMING_MODE` or `C_S_REFRESH_MODE`, as text. */
  ResponseFlag = ''
}
