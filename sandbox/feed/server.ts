import type { Server } from 'node:http'
import { WebSocketServer } from 'ws'
import { clsConstants as c } from '@/core/constants'
import { clock } from '../clock'
import { prices } from '../market/prices'
import { ticker } from '../market/ticker'
import { FeedClient, type Admission } from './client'
import { bytesOf } from './frames'
import { marketStatus } from './market-status'
import { escaped, message } from './messages'
import { feedTime } from './quotes'

const PATH = '/broadcast'

const connected = new Set<FeedClient>()

const those = (userId?: string) =>
  [...connected].filter((client) => userId === undefined || client.userId === userId)

/** Opens the broadcast socket on this server. */
export function mountFeed(server: Server, admits: Admission): void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 110_000 })
  server.on('upgrade', (request, socket, head) => {
    if ((request.url ?? '').split('?')[0] !== PATH) return
    sockets.handleUpgrade(request, socket, head, (webSocket) => {
      const client = new FeedClient(webSocket, admits)
      connected.add(client)
      webSocket.on('close', () => connected.delete(client))
    })
  })
}

ticker.onDue((due) => connected.forEach((client) => client.tick(due)))
// What a test sets, or a practice client trades, shows at once.
prices.onTick((instrument, quote) =>
  connected.forEach((client) => client.tick([{ instrument, quotes: [quote] }])),
)

prices.onHalt(() => connected.forEach((client) => client.say([marketStatus()])))

export interface News {
  id: string
  headline: string
  categories?: readonly string[]
  isins?: readonly string[]
}

/** What the broadcast server can be made to do, to everybody or to one user. */
export const feed = {
  get users(): readonly string[] {
    return those().map(({ userId }) => userId)
  },

  /** What the apps of a user are being sent. */
  watched: (userId?: string) => those(userId).map((client) => client.watched),

  /** Ends connections as a broken network does, in the middle of a frame if asked. */
  drop(userId?: string, inTheMiddle = false): void {
    for (const client of those(userId)) {
      if (inTheMiddle) client.socket.send(bytesOf('\u000500100half a fra'), () => client.socket.terminate())
      else client.socket.terminate()
    }
  },

  /** Signs users off; their apps do not come back by themselves. */
  logOff: (reason: string, userId?: string): void => those(userId).forEach((client) => client.logOff(reason)),

  /** A message of the broker or of an exchange. */
  announce(subject: string, text: string, userId?: string): void {
    const notice = message(c.C_V_MSGCODES_ADMINMESSAGE, feedTime(clock.now()), [
      [c.C_S_TAG_ALERT_SUBJECT, escaped(subject)],
      [c.C_V_TAG_ORDERRORSTRING, escaped(text)],
    ])
    those(userId).forEach((client) => client.say([notice]))
  },

  news({ id, headline, categories = ['MARKET'], isins = [] }: News): void {
    const item = message(c.C_S_MSGCODES_NEWS_RESPONSE, feedTime(clock.now()), [
      [c.C_S_TAG_NEWSID, id],
      [c.C_S_TAG_NEWS_ACTIVEFLAG, 'Y'],
      [c.C_S_TAG_NEWS_VENDORCODE, 'PRACTICE'],
      [c.C_S_TAG_NEWS_CATEGORIES, categories.join(c.C_S_COMMA_DELIMITER)],
      [c.C_S_TAG_ISIN_NO, isins.join(c.C_S_COMMA_DELIMITER)],
      [c.C_S_TAG_NEWS_HEADLINE, headline.replace(/[|=]/g, ' ')],
    ])
    connected.forEach((client) => client.say([item]))
  },
}
