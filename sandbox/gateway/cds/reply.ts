import { clock, DAY, momentOfDay } from '../../clock'
import { firmAt, type Firm } from '../../corporate/firms'
import { Refusal, type Call, type Route } from '../../http/router'
import type { Instrument } from '../../market/instrument'
import { open } from '../gateway'
import { setting } from '../masters'
import { TENANT } from '../tenant'

export type Row = Record<string, unknown>

const reply = (resultset: unknown, recordcount: number) => ({
  ResponseObject: { type: 'success', recordcount, resultset },
})
export const rows = (list: readonly unknown[]) => reply(list, list.length)
/** A few calls have one record where the others have a list. */
export const record = (one: Row | undefined) => reply(one ?? {}, one ? 1 : 0)

/** The corporate-data server has its own way of asking who calls. */
export function checkTenant({ headers }: Call): void {
  const prefix = setting('APP_X_API_KEY_PREFIX')
  const known = headers.jtenanttoken === '1' && headers.jtenantid === TENANT
  if (!known || (prefix && headers['x-api-key'] !== `${prefix}_${TENANT}`))
    throw new Refusal(401, 'Unknown tenant')
}

type Answer = (call: Call) => unknown

export const corporate = (path: string, answer: Answer): Route =>
  open('GET', `cds/${TENANT}/v1/${path}`, (call) => {
    checkTenant(call)
    // A guest has no token behind the word.
    if (!/^Bearer\b/.test(call.headers.authorization ?? ''))
      throw new Refusal(401, 'Authorization is missing')
    return answer(call)
  })

/** How an address names a company: by a segment, "NSE_EQ", and a token there. */
export const company = ':segment/:token'

/** About one company; for any other scrip there is no data. */
export const aboutCompany = (
  path: string,
  answer: (firm: Firm, params: Record<string, string>, query: Record<string, string>) => readonly unknown[],
): Route =>
  corporate(path, ({ params, query }) => {
    const firm = firmAt(params.segment ?? '', params.token ?? '')
    return rows(firm ? answer(firm, params, query) : [])
  })

export const reference = (instrument: Instrument | undefined) =>
  instrument
    ? {
        MAVOCode: String(instrument.nToken),
        MarketSegmentId: instrument.nMarketSegmentId,
        Symbol: instrument.sSymbol,
      }
    : '-'

/** Where a company's share is traded. */
export const scripsOf = ({ nse, bse }: Firm) => ({
  ScripData_NSE: reference(nse),
  ScripData_BSE: reference(bse),
})

export const decimal = (amount: number): string => amount.toFixed(2)

/** Days in addresses are written as in the replies. */
function dayOf(text = ''): number {
  const moment = momentOfDay(text)
  if (moment === undefined) throw new Refusal(400, `"${text}" is no date like 27-Jun-2025`)
  return moment
}

/** The two days between which somebody asks, both of them included. Records go five years back and one ahead. */
export const spanOf = ({ from, to }: Record<string, string>): [from: number, to: number] => [
  Math.max(dayOf(from), clock.now() - 5 * 366 * DAY),
  Math.min(dayOf(to) + DAY - 1, clock.now() + 366 * DAY),
]
