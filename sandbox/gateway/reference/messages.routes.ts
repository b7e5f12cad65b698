import { NONTRANSACTIONAL } from '../../../src/core/constants/service-paths'
import type { Client } from '../../accounts/client'
import { clock, DAY, spelledDay, stamp, timeText } from '../../clock'
import { latestArticles } from '../../corporate/articles'
import { companies } from '../../market/companies'
import { segmentByApi } from '../../market/segments'
import { chance } from '../../random'
import type { Route } from '../../http/router'
import { fieldsOf, numberOf, pageOf, secured } from '../gateway'
import { TENANT } from '../tenant'

const MINUTE = DAY / 1440

/** The lists come in pages, and say how long they are in all. */
const paged = (rows: readonly unknown[], { pageNo, pageSize }: Record<string, string>) => ({
  status: true,
  metaData: { totalRecords: rows.length },
  result: pageOf(rows, pageNo, pageSize, 25),
})

const words: Record<string, string> = {
  PENDING: 'is waiting at the exchange',
  EXECUTED: 'is filled',
  CANCELLED: 'is cancelled',
  AMOACCEPTED: 'is taken for the next session',
}

const orderMessages = ({ ledger }: Client) =>
  [...ledger.orders].reverse().map(({ id, side, quantity, instrument, status, reason, placedAt }) => ({
    date: spelledDay(placedAt).replaceAll('-', '/'),
    time: timeText(placedAt),
    cliOrdNo: id,
    msg: `Your order ${id} to ${side === 'BUY' ? 'buy' : 'sell'} ${quantity} ${instrument.sSymbol} ${words[status] ?? `is refused: ${reason}`}`,
    mktSegId: instrument.nSegmentId,
  }))

const subjects: readonly [subject: string, text: string][] = [
  ['Margin statement', 'Your margin statement of yesterday is in your mailbox.'],
  ['Market hours', 'The practice market is open day and night.'],
  ['Beware', 'Never share your password, your M-PIN or a one-time password with anybody.'],
  ['Contract notes', 'The contract notes of your trades are sent to your e-mail address.'],
]

/** One every morning of the past two months. */
const brokerMessages = () =>
  Array.from({ length: 60 }, (_, i) => {
    const at = clock.now() - i * DAY - 35 * MINUTE
    const [Subject, Message] = subjects[Math.floor(at / DAY) % subjects.length] ?? ['', '']
    return { MsgSrNo: String(60 - i), SendMsgTime: stamp(at), Subject, Message, MsgType: 'General' }
  })

/** An exchange has something to say every other minute. */
function exchangeMessages(api: string, hours: number) {
  const segment = segmentByApi.get(api)
  if (!segment) return []
  const latest = Math.floor(clock.now() / (2 * MINUTE))
  return Array.from({ length: Math.min(hours, 24) * 30 }, (_, i) => {
    const luck = chance(`message ${api} ${latest - i}`)
    const { name } = luck.pick(companies)
    return {
      SegmentId: segment.id,
      Messages: luck.pick([
        `The price band of ${name} is revised`,
        `${name}: the exchange has asked the company about its price movement`,
        'Members are asked to back up their trading data',
      ]),
      Time: timeText((latest - i) * 2 * MINUTE),
    }
  })
}

const notifications = (count: number) =>
  latestArticles()
    .slice(0, count)
    .map(({ at, heading, caption }) => ({
      MessageSendDateTime: stamp(at),
      MessageTitle: caption,
      sMessage: heading,
      sImageURL: '',
      sURL: '',
    }))

const message = (
  method: Route['method'],
  path: string,
  answer: (...given: Parameters<Parameters<typeof secured>[2]>) => unknown,
) => secured(method, `${NONTRANSACTIONAL}${TENANT}/v1/${path}`, answer)

export const routes = [
  message('GET', 'orderMessages', ({ query }, client) => paged(orderMessages(client), query)),
  message('GET', 'brokerMessages', ({ query }) => paged(brokerMessages(), query)),
  message('GET', 'exchangeMessages/:api', ({ params, query }) =>
    paged(exchangeMessages(params.api ?? '', Number(query.noofhrs) || 1), query),
  ),
  message('POST', 'getFCMNotification', ({ body }) => ({
    status: 1,
    result: notifications(numberOf(fieldsOf(body).recordCount) || 25),
  })),
]
