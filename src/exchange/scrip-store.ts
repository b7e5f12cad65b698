import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import type { clsExchange } from './exchange'

/** An answer of the platform's scrip store. */
export interface ScripStoreReply {
  ResponseStatus?: boolean
  ResponseString?: string
  ResponseObject?: string[]
}

const guarded = <T>(method: string, neutral: T, work: () => T) =>
  safely('clsExchManager', method, neutral, work)

const unique = (texts: (string | undefined)[]) => [...new Set(texts.filter((text) => text !== undefined))]
const items = ({ ResponseString = '' }: ScripStoreReply) =>
  ResponseString.split(c.C_S_MULTIRESP_DELIMITER).filter(Boolean)

/** How a form that names a contract by its parts fills its lists, and learns the contract's token and factors. */
export abstract class ScripStore {
  /** The exchange whose lists are filled. */
  exchName = ''
  token = ''
  priceNumerator = 1
  priceDenominator = 1
  genNumerator = 1
  genDenominator = 1

  abstract getCurrentExchange(name: string): clsExchange | undefined

  /** The request for the token and the factors of a future. The arguments that it ignores belong to other contracts. */
  getScripParametersForFutures(
    segment: number | string,
    _series: unknown,
    symbol: string,
    instrument: number | string,
    _strike: unknown,
    expiry: string,
  ) {
    const fields = [
      [c.C_V_TAG_SI_TEMPLATEID, g.User.SITemplateId],
      [c.C_V_TAG_MKTSEGID, segment],
      [c.C_V_TAG_INSTRUMENTID, instrument],
      [c.C_V_TAG_SYMBOL, symbol],
      [c.C_V_TAG_EXPIRYDATE, expiry],
    ]
    return fields.map((field) => field.join(c.C_S_NAMEVALUE_DELIMITER)).join(c.C_S_FIELD_DELIMITER)
  }

  fn_FetchScripDetailsForEquities(reply: ScripStoreReply) {
    if (reply.ResponseStatus && reply.ResponseString) this.fn_GetScripParams(reply.ResponseString)
  }
  fn_FetchScripDetailsForFutures(reply: ScripStoreReply) {
    this.fn_FetchScripDetailsForEquities(reply)
  }

  /** "2885|1|1|1|1": a factor that is left out is 1. */
  fn_GetScripParams(text: string) {
    const fields = text.split(c.C_S_FIELD_DELIMITER)
    const factor = (place: number) => Number(fields[place]) || 1
    this.token = fields[0] ?? ''
    this.priceNumerator = factor(1)
    this.priceDenominator = factor(2)
    this.genNumerator = factor(3)
    this.genDenominator = factor(4)
  }

  fillSeries(reply: ScripStoreReply): string[] {
    const exchange = this.getCurrentExchange(this.exchName)
    return exchange ? (exchange.arrSeries = reply.ResponseObject ?? []) : []
  }

  /** Expiry dates and option types, each list as JSON text. */
  fillExpDateNOptionType(reply: ScripStoreReply) {
    return guarded('FillExpDateNOptionType', { ED: '[]', OT: '[]' }, () => {
      const exchange = this.getCurrentExchange(this.exchName)
      const pairs = exchange ? items(reply).map((item) => item.split('|')) : []
      const [dates, types] = [unique(pairs.map(([date]) => date)), unique(pairs.map(([, type]) => type))]
      if (exchange) Object.assign(exchange, { arrExpiryDate: dates, arrOptionType: types })
      return { ED: JSON.stringify(dates), OT: JSON.stringify(types) }
    })
  }

  fillStrikePrice(reply: ScripStoreReply): string[] {
    return guarded('FillStrikePrice', [], () => {
      const exchange = this.getCurrentExchange(this.exchName)
      return exchange ? (exchange.arrStrikePrice = unique(items(reply))) : []
    })
  }

  /** Adds the option types of the contracts with this symbol and expiry. */
  getOptionType(exchangeName: string, _instrument: unknown, sixth: string, first: string): string[] {
    const exchange = this.getCurrentExchange(exchangeName)
    if (!exchange) return []
    const rows = exchange.arrScripMaster.map((row) => row.split('|'))
    const found = rows.filter((row) => row[6] === sixth && row[1] === first).map((row) => row[2])
    return (exchange.arrOptionType = unique([...exchange.arrOptionType, ...found]))
  }
}
