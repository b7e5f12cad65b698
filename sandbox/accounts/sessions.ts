import { randomBytes } from 'node:crypto'
import { clock } from '../clock'
import { signature } from '../gateway/payloads'
import { clients, type Client } from './client'

export interface Session {
  id: string
  client: Client
  /** Bearer token of the gateway's calls and of the message socket. */
  token: string
  /** Token of the broadcast socket. */
  feedToken: string
  device: string
  since: number
}

const live = new Map<string, Session>()
const ended = new Set<string>()

const tokenOf = (kind: 'A' | 'B', userId: string, id: string) =>
  [kind, userId, id, signature(`${kind} ${userId} ${id}`).slice(0, 24)].join('.')

function begin(client: Client, id: string, device = ''): Session {
  const session = {
    id,
    client,
    token: tokenOf('A', client.userId, id),
    feedToken: tokenOf('B', client.userId, id),
    device,
    since: clock.now(),
  }
  live.set(id, session)
  return session
}

/** A token is signed, so a session survives a restart of the broker, which happens whenever its sources change. */
function find(kind: 'A' | 'B', token: string): Session | undefined {
  const [, userId = '', id = ''] = token.split('.')
  if (token !== tokenOf(kind, userId, id) || ended.has(id)) return undefined
  const client = clients.find(userId)
  return live.get(id) ?? (client && begin(client, id))
}

export const sessions = {
  open: (client: Client, device: string): Session => begin(client, randomBytes(9).toString('hex'), device),
  find: (token: string): Session | undefined => find('A', token),
  findByFeedToken: (token: string): Session | undefined => find('B', token),
  of: (client: Client): Session[] => [...live.values()].filter((session) => session.client === client),
  end(session: Session): void {
    live.delete(session.id)
    ended.add(session.id)
  },
  endAll(): void {
    for (const session of live.values()) sessions.end(session)
  },
}
