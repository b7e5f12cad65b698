/*
 * Builds the message lists of the app afresh at every request; none of them is stored here. Order
 * messages come from the client's ledger, broker messages from a fixed daily rota mixed with the
 * announcements, exchange messages from chance, and notifications from the latest articles. The
 * first three are cut into pages by the query, while notifications are limited by a count in the
 * body.
 */
import { NONTRANSACTIONAL } from '@/core/constants/service-paths'
import type { Client } from '../../accounts/client'
import { clock, DAY, momentOf, spelledDay, stamp, timeText } from '../../clock'
import { latestArticles } from '../../corporate/articles'
import type { Call, Route } from '../../http/router'
import { companies } from '../../market/companies'
import { segmentByApi } from '../../market/segments'
import { chance } from '../../random'
import { fieldsOf, numberOf, pageOf, secured } from '../gateway'
import { withAddresses } from '../masters'
import { TENANT } from '../tenant'
import { announcements } from './announcements'

const MINUTE = DAY / 1440

/** The lists come in pages, and say how long they are in all. */
const paged = (rows: readonly unknown[], { pageNo, pageSize }: Record<string, string>) => ({
  status: true,
  metaData: { totalRecords: rows.length },
  result: pageOf(rows, pageNo, pageSize, 25),
})

/**
 * Statuses with a text of their own. Every other status is reported as a refusal with the order's
 * reason, so a new status that is no refusal needs an entry here.
 */
const words: Record<string, string> = {
  PENDING: 'is waiting at the exchange',
  EXECUTED: 'is filled',
  CANCELLED: 'is cancelled',
  AMOACCEPTED: 'is taken for the next session',
}

/**
 * The orders are copied before they are reversed, because reverse works in place and would turn
 * the ledger's own list around.
 */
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

/** One at five to nine of every morning of the past two months, and what was announced. */
function brokerMessages(client: Client) {
  const today = momentOf(clock.today(), '08:55')
  // Before 08:55 today's message is not out yet, so the series begins with yesterday's.
  const latest = today <= clock.now() ? today : today - DAY
  const daily = Array.from({ length: 60 }, (_, i) => {
    const at = latest - i * DAY
    // The subject hangs on the number of the day and not on the place in the list, so a message
    // keeps its text when the list moves on. Day 20000 leaves 0 when divided by four and gets the
    // margin statement; day 19999 leaves 3 and gets the contract notes.
    const [subject, text] = subjects[Math.floor(at / DAY) % subjects.length] ?? ['', '']
    return { at, subject, text }
  })
  // Announcements carry their own times, so the two lists have to be sorted together to put the
  // latest first. The serial number is that time in whole seconds, which keeps it the same from
  // one request to the next.
  return [...announcements.of(client), ...daily]
    .sort((a, b) => b.at - a.at)
    .map(({ at, subject, text }) => ({
      MsgSrNo: String(Math.floor(at / 1000)),
      SendMsgTime: stamp(at),
      Subject: subject,
      Message: text,
      MsgType: 'General',
    }))
}

/** An exchange has something to say every other minute. */
function exchangeMessages(api: string, hours: number) {
  const segment = segmentByApi.get(api)
  if (!segment) return []
  // Time is counted in slots of two minutes. The text given to chance names only the segment and
  // the slot, nothing of the request itself, so the same slot is asked for in the same words each
  // time.
  const latest = Math.floor(clock.now() / (2 * MINUTE))
  // Thirty slots make an hour: 1 hour gives 30 messages, and 48 hours are cut to 24, which gives
  // 720.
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

/** What push messages have said. Their texts hold some signs as "\\u20b9"; some have a picture or a page. */
const notifications = (count: number, headers: Call['headers']) =>
  latestArticles()
    .slice(0, count)
    .map(({ at, heading, caption, firm }, i) => ({
      MessageSendDateTime: stamp(at),
      MessageTitle: `${caption} \\u2013 ${firm.symbol}`,
      sMessage: heading.replaceAll('Rs. ', '\\u20b9'),
      sImageURL: i % 5 === 1 ? withAddresses('{http}/content/banners/1', headers) : '',
      sURL: i % 3 === 1 ? withAddresses('{http}/pages/guide', headers) : '',
    }))

/**
 * The path holds the broker's own tenant as fixed text, not as a parameter. The type of the
 * handler is taken from secured, so it follows when that changes.
 */
const message = (
  method: Route['method'],
  path: string,
  answer: (...given: Parameters<Parameters<typeof secured>[2]>) => unknown,
) => secured(method, `${NONTRANSACTIONAL}${TENANT}/v1/${path}`, answer)

/**
 * A missing or zero noofhrs means one hour, and a missing or zero recordCount means 25
 * notifications. An exchange that is not known gives an empty page with a total of 0, not a
 * refusal.
 */
export const routes = [
  message('GET', 'orderMessages', ({ query }, client) => paged(orderMessages(client), query)),
  message('GET', 'brokerMessages', ({ query }, client) => paged(brokerMessages(client), query)),
  message('GET', 'exchangeMessages/:api', ({ params, query }) =>
    paged(exchangeMessages(params.api ?? '', Number(query.noofhrs) || 1), query),
  ),
  message('POST', 'getFCMNotification', ({ body, headers }) => ({
    status: 1,
    result: notifications(numberOf(fieldsOf(body).recordCount) || 25, headers),
  })),
]
