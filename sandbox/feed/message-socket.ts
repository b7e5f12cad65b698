import type { Server as HttpServer } from 'node:http'
import { Server, type Namespace, type Socket } from 'socket.io'
import { clsConstants as c } from '@/core/constants'

/** Returns the user to whom a session's token belongs, if anybody. */
export type Identify = (token: string) => string | undefined

export type EventKind =
  | typeof c.VEDI_MESSAGETYPE_ORDER
  | typeof c.VEDI_MESSAGETYPE_TRADE
  | typeof c.VEDI_MESSAGETYPE_GTD_ORDER
  | typeof c.VEDI_MESSAGETYPE_POS_CONV
  | typeof c.VEDI_MESSAGETYPE_ALERT

export type Switch =
  | typeof c.SQLITE_ON
  | typeof c.SQLITE_OFF
  | typeof c.INTERCEPTOR_ON
  | typeof c.INTERCEPTOR_OFF
  | typeof c.CACHEROUTE_RESET

let sockets: Namespace | undefined

/** Opens the socket over which order, trade and alert events reach the apps. */
export function mountMessages(server: HttpServer, identify: Identify): void {
  sockets = new Server(server, {
    transports: ['websocket'],
    serveClient: false,
    // Another socket lives on the same server, and its upgrades are none of ours to end.
    destroyUpgrade: false,
    cors: { origin: true },
  }).of('/messages')
  sockets.on('connection', (socket) => {
    socket.on('loginAPI', (login: unknown) => logIn(socket, identify(tokenIn(login))))
  })
}

function tokenIn(login: unknown): string {
  const token = typeof login === 'object' && login !== null && 'jToken' in login ? login.jToken : ''
  return typeof token === 'string' ? token : ''
}

function logIn(socket: Socket, userId: string | undefined): void {
  if (userId === undefined) {
    socket.disconnect(true)
    return
  }
  void socket.join(userId)
  socket.emit('MSG:MISC', { MsgCode: c.VEDI_MESSAGETYPE_REDISSTAT, Status: 1 })
}

export const messages = {
  /** Tells every app of this user; one that is away never hears of it. */
  send(userId: string, kind: EventKind, payload: object): void {
    sockets?.to(userId).emit('MSG:DATA', { MessageType: kind, ...payload })
  },

  /** Turns something in all connected apps on or off, or in those of one user. */
  command(command: Switch, userId?: string): void {
    const audience = userId === undefined ? sockets : sockets?.to(userId)
    audience?.emit('MSG:MISC', { MsgCode: command })
  },

  /** Ends connections as a broken network does. */
  drop(userId?: string): void {
    for (const [, socket] of sockets?.sockets ?? [])
      if (userId === undefined || socket.rooms.has(userId)) socket.conn.close()
  },
}
