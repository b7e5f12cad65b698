/*
 * Answers the client's requests from maps and arrays in memory that tests fill and inspect
 * directly. `answer` decides whether a request gets through and whether its reply arrives, and
 * `handle` does the work in between. Reads filter by owner and time of change, while updates and
 * deletions must name the stored version. Changes go through `change`, which gives the document a
 * new version and time.
 */
import { clsConstants } from '@/core/constants'
import type { UserPreference, WatchlistProfile } from '@/core/records'
import type { HttpReply, HttpRequest } from '@/platform/http'
import type { ConfigurationRow, MessageRow } from '../masters'

type Versioned = { id: string; _version?: number | undefined; _lastChangedAt?: number }

/** For tests: the gateway's side of the sync, with its versions, conflicts and times of change. */
export class FakeGateway {
  configuration: ConfigurationRow[] = []
  messages: MessageRow[] = []
  lists = new Map<string, WatchlistProfile>()
  preferences = new Map<string, UserPreference>()
  /** Verb and address of every request, without the server's part. */
  asked: string[] = []
  connected = true
  /** The next request is carried out, but its response is lost. */
  losesNextReply = false
  /**
   * Starts far above the 10 that tests give their rows, so a changed document counts as newer: the
   * first one gets 1001.
   */
  private time = 1000

  /** `user` returns the sync id of the signed-in user. */
  constructor(private readonly user: () => string) {}

  /**
   * Counts on from the version of the document passed in, not of the stored one: version 1 is
   * stored as 2, and a phone that still sends 1 is refused.
   */
  change<Document extends Versioned>(documents: Map<string, Document>, document: Document) {
    const stored = { ...document, _version: (document._version ?? 0) + 1, _lastChangedAt: ++this.time }
    documents.set(stored.id, stored)
    return stored
  }

  readonly answer = async (request: HttpRequest): Promise<HttpReply<never>> => {
    if (!this.connected) throw new Error('No connection')
    const reply = this.handle(request)
    if (!this.losesNextReply) return reply
    // Reset before the throw, so a repeated request gets its reply. By then `handle` has already
    // stored the change.
    this.losesNextReply = false
    throw new Error('Connection reset')
  }

  private handle({ method = 'GET', url, body }: HttpRequest): HttpReply<never> {
    const { pathname, search, searchParams } = new URL(url)
    const path = pathname.slice(pathname.indexOf('/v1') + 3)
    this.asked.push(`${method} ${path}${search}`)
    const reply = (status: number, answer: unknown) => ({
      url,
      status,
      ok: status < 300,
      statusText: '',
      headers: {},
      body: JSON.parse(JSON.stringify(answer)) as never,
    })
    const good = (data: unknown) => reply(200, { status: 'success', data })
    // A row with time 10 is not sent to a client that asks from 10, and one without a time is not
    // sent even from 0.
    const since = (kind: string) => (row: { _lastChangedAt?: number }) =>
      (row._lastChangedAt ?? 0) > Number(searchParams.get(kind))

    if (path === clsConstants.APPSYNC_BY_TENANT_URL) {
      const lists = [...this.lists.values()].filter((list) => list.sUserId === 'CHIEF')
      return good({
        app_info: this.configuration.filter(since('appInfoAt')),
        msg_info: this.messages.filter(since('msgInfoAt')),
        watchlist: lists.filter(since('watchlistGlobalAt')),
      })
    }
    if (path === clsConstants.APPSYNC_BY_USER_URL) {
      const mine = (document: { sUserId: string }) => document.sUserId === this.user()
      return good({
        user_preference: [...this.preferences.values()].filter(mine).filter(since('userPrefAt')),
        watchlist: [...this.lists.values()].filter(mine).filter(since('watchlistAt')),
      })
    }
    if (path.startsWith('/watchListByUser/')) return good(this.lists.get(path.split('/').at(-1)!) ?? null)

    const documents: Map<string, Versioned> =
      path === clsConstants.APPSYNC_USERPREFERENCE_URL ? this.preferences : this.lists
    const sent = (method === 'DELETE' ? Object.fromEntries(searchParams) : body) as Versioned
    if (method === 'POST') {
      return good(this.change(documents, { ...sent, id: `new${documents.size}`, _version: 0 }))
    }
    const stored = documents.get(sent.id)
    // An unknown id is a conflict as well. The version of a deletion comes from the address as
    // text, hence `Number`.
    if (stored?._version !== Number(sent._version)) return reply(409, { message: 'Conditions failed.' })
    if (method === 'DELETE') return good(documents.delete(sent.id))
    return good(this.change(documents, { ...stored, ...sent }))
  }
}
