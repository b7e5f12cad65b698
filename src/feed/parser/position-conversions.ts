import { clsConstants as c } from '@/core/constants'
import type { Dictionary } from '@/core/dictionary'
import { clsTradingMethod } from '@/market'
import { toDecimals, toWhole } from '@/market/figures/numbers'
import { clsOnlineMessage } from '../records'
import { messageTime } from './message-time'
import { reading } from './operation'

const inLots = new Set<number>([
  c.C_V_MCX_DERIVATIVES,
  c.C_V_MCX_SPOT,
  c.C_V_MSX_DERIVATIVES,
  c.C_V_MSX_SPOT,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_NSX_SPOT,
  c.C_V_NMCE_DERIVATIVES,
  c.C_V_MSX_FAO,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_BSECDX_SPOT,
])
const currencies = new Set<number>([c.C_V_NSX_DERIVATIVES, c.C_V_MSX_DERIVATIVES, c.C_V_BSECDX_DERIVATIVES])

const converted = new Set([c.C_S_ORDERSTATUS_PENDING, String(c.C_V_ORDERSTATUS_BOCONVERTED)])
const rejected = new Set<string>([c.C_S_ORDERSTATUS_GATEWAYREJECT, c.C_S_ORDERSTATUS_OMSREJECT])

type Fields = Dictionary<string>
const textOf = (fields: Fields, tag: number | string) => fields.getItem(tag) ?? ''

/** "NSE FUTIDX NIFTY  25JAN2024  "; a part that is missing leaves its blank. */
function description(fields: Fields, segment: number) {
  const text = (tag: number) => textOf(fields, tag)
  const known = (value: string) => (value === 'XX' ? '' : value)
  const isShare = fields.getItem(c.C_V_TAG_INSTRUMENTID) === ''
  const instrument = isShare ? c.C_S_INSTRUMENT_EQUITIES_TEXT : text(c.C_V_TAG_INSTRUMENTID)
  const neverExpires = segment === c.C_V_MSX_CASH || instrument === c.C_S_INSTRUMENT_NCDEXCOMDTY_TEXT
  return [
    segment ? clsTradingMethod.getExchangeName(segment) : '',
    instrument,
    text(c.C_V_TAG_SYMBOL),
    known(text(c.C_V_TAG_SERIES)),
    neverExpires ? '' : text(c.C_V_TAG_EXPIRYDATE).toUpperCase(),
    strike(fields, segment),
    known(text(c.C_V_TAG_OPTIONTYPE)),
  ].join(' ')
}

function strike(fields: Fields, segment: number) {
  const price = Number(textOf(fields, c.C_V_TAG_STRIKEPRICE))
  if (!(price > 0)) return ''
  if (!currencies.has(segment)) return toDecimals(price / 100, 2)
  return toDecimals(price / (toWhole(textOf(fields, c.C_V_TAG_DECIMALLOCATOR)) || 100), 4)
}

function outcome(fields: Fields, code: string) {
  const text = (tag: number) => textOf(fields, tag)
  const segment = toWhole(text(c.C_V_TAG_MKTSEGID)) || 0
  const status = text(c.C_V_TAG_ORDSTATUS)
  const error = clsTradingMethod.getErrorMsg(text(c.C_V_TAG_ORDERRORSTRING))
  const token = text(c.C_V_TAG_SCRIPTOKEN)

  if (status === c.C_S_ORDERSTATUS_OMSXMITTED)
    return ` Position Conversion: ${c.C_S_ORDERSTATUS_OMSXMITTED_TEXT}`
  if (converted.has(status)) {
    const isFinal = Number(code) === c.C_V_MSGCODES_POSITION_CONVERSION_RESPONSE
    const product = isFinal ? clsTradingMethod.getProductType(text(c.C_V_TAG_PRODUCTTYPE), segment) : ''
    const unit = inLots.has(segment) ? 'Lot' : 'Quantity'
    const quantity = text(c.C_V_TAG_ORIGQTY)
    return ` Position Converted: ${description(fields, segment)} ${unit} = ${quantity} converted to ${product}`
  }
  if (rejected.has(status) && error)
    return token.trim()
      ? ` Position Conversion Rejected for ${description(fields, segment)} ${token} ${error}`
      : ` Position Conversion Rejected: ${error}`
  return ''
}

/** Both the acknowledgement of a position conversion and its result. */
export const processPosConvResp = reading(
  'processPosConvResp',
  () => new clsOnlineMessage(),
  (notice, message) => {
    const fields = clsTradingMethod.LookUp(message)
    notice.MsgCode = textOf(fields, c.C_S_TAG_MSGCODE)
    notice.MsgCategory = c.C_S_MSGCAT_ACK
    notice.MsgTime = messageTime(textOf(fields, c.C_V_TAG_MSGTIME))
    notice.MsgData = outcome(fields, notice.MsgCode)
  },
)
