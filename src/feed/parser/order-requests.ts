import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { field, messageText, template } from './request-text'

export interface PositionConversionRequest {
  MktSegID: number | string
  Token: number | string
  Symbol: string
  Series: string
  BuySell: number | string
  Quantity: number | string
  /** The product that the position shall have. */
  ProductType: string
  SourceProductType: string
  LegIndicator?: number | string
  BOGatewayOrderNo?: number | string
}

/** An order's fields by their tags. */
export type OrderEntryRequest = Record<number, string | number>

const session = () => field(c.C_V_TAG_SESSIONID, g.User.OCToken)

// The two builders fail outward, unlike the others: half an order must not be posted, and whoever asked has to hear.

export function createPositionConvRequest(wanted: PositionConversionRequest) {
  const number = ++g.User.clientOrderNumber
  const ofBracketOrder = wanted.SourceProductType === c.C_S_PRODUCTTYPE_BRACKET_VALUE
  return messageText(c.C_V_MSGCODES_POSITION_CONVERSION_REQUEST, [
    session(),
    field(c.C_V_TAG_MKTSEGID, wanted.MktSegID),
    field(c.C_V_TAG_SCRIPTOKEN, wanted.Token),
    field(c.C_V_TAG_SYMBOL, clsTradingMethod.Trim(wanted.Symbol)),
    field(c.C_V_TAG_SERIES, clsTradingMethod.Trim(wanted.Series)),
    field(c.C_V_TAG_CLIENTORDERNO, number),
    field(c.C_V_TAG_GATEWAYORDERNO, number),
    field(c.C_V_TAG_BUYORSELL, wanted.BuySell),
    field(c.C_V_TAG_ORIGQTY, wanted.Quantity),
    field(c.C_V_TAG_CLIENTID, g.User.userId),
    field(c.C_V_TAG_USERMARKS, ''),
    field(c.C_V_TAG_ORDREQUEST_TYPE, c.C_V_MSGCODES_POSITION_CONVERSION_ENTRY),
    field(c.C_V_TAG_PRODUCTTYPE, wanted.ProductType),
    field(c.C_V_TAG_SOURCEPRODTYPE, wanted.SourceProductType),
    ...(ofBracketOrder
      ? [
          field(c.C_S_TAG_ISSPREADSCRIP, wanted.LegIndicator ?? ''),
          field(c.C_V_TAG_BO_GATEWAYORDERNO, wanted.BOGatewayOrderNo ?? ''),
        ]
      : []),
    template(),
  ])
}

export function createOrderEntryRequest(order: OrderEntryRequest) {
  const fields = Object.entries(order).map(([tag, value]) => field(tag, value))
  if (!fields.length) throw new Error('An order without fields.')
  return messageText(c.C_V_MSGCODES_ORDERENTRYMODIFYCANCEL_REQUEST, [session(), ...fields, template()])
}
