import '@/platform/network' // the simulated network must replace `WebSocket` before this socket opens
import type { Socket } from 'socket.io-client'
import { guardMethods, safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { forgetAccountReplies, messageHandling } from './message-handling'
import type { AlertMessage, MessageLogin, OrderMessage } from './message-types'
import { SingleReceiver, type EventStream } from './receivers'

/** Loaded with the first login. */
const load = () => import('socket.io-client')

/** The rest after a series of failed attempts. */
const restMilliseconds = 30_000
/** A server that ends a connection sooner than this has refused the login. */
const refusalMilliseconds = 5000

/** Brings the user's order, trade and alert events for as long as the session lasts and the app is in view. */
export class SocketIoServiceService {
  socketURL = ''
  /** Sockets opened since one last connected. */
  reconnectionAttempts = 0
  isPaused = false
  socket?: Socket
  loginObject?: MessageLogin
  readonly observer_orders = new SingleReceiver<OrderMessage>()
  readonly observer_alerts = new SingleReceiver<AlertMessage>()
  /** The login whose socket has connected before. */
  private connectedLogin?: MessageLogin
  private reopening?: ReturnType<typeof setTimeout>
  private readonly handling = messageHandling({ orders: this.observer_orders, alerts: this.observer_alerts })

  constructor() {
    this.AppSuspendResumeSubscription()
  }

  /** The one order receiver is whoever subscribed last. */
  getOrders(): EventStream<OrderMessage> {
    return this.observer_orders
  }
  getAlerts(): EventStream<AlertMessage> {
    return this.observer_alerts
  }

  /** Opens the socket of a login, in place of any other. */
  async initSocket(login: MessageLogin | undefined) {
    if (!login) return
    if (login !== this.loginObject) this.reconnectionAttempts = 0
    this.loginObject = login
    this.closeSocket()
    const limit = settings.messageReconnections
    if (limit !== -1 && this.reconnectionAttempts >= limit) return this.rest()
    this.reconnectionAttempts++

    const { io } = await load()
    // Meanwhile the user may have logged out, or sent the app to the background.
    if (login !== this.loginObject || this.isPaused) return
    this.closeSocket() // a concurrent call may have opened one
    this.socketURL = login.messageSocket || settings.messageSocketUrl
    // Given no address, the client would send the login to the page's own origin.
    if (!this.socketURL) throw new Error('The message socket has no address.')
    // The client takes the URL's path as the namespace, and passes its query on.
    const socket = io(this.socketURL, {
      transports: ['websocket'],
      forceNew: true,
      reconnection: true,
      reconnectionAttempts: limit === -1 ? Infinity : limit,
      reconnectionDelay: settings.messageReconnectionMilliseconds,
      timeout: 3000,
    })
    this.socket = socket
    let connectedAt = 0
    socket.on('connect', () => {
      connectedAt = performance.now()
      this.reconnectionAttempts = 0
      // Events that came while the socket was down are not replayed.
      if (this.connectedLogin === login) forgetAccountReplies()
      this.connectedLogin = login
      socket.emit('loginAPI', login)
      g.isSocketIOConnected = true
    })
    socket.on('disconnect', (reason) => {
      this.onDisconnect()
      // Each connection has the screens load their lists again, so a refused login must not be repeated at once.
      const isSoon = performance.now() - connectedAt < refusalMilliseconds
      if (reason === 'io server disconnect' && isSoon) this.rest()
    })
    socket.io.on('reconnect_failed', () => this.rest())
    // After a refusal by the server, such as during its start, the client makes no attempts of its own.
    socket.on('connect_error', () => {
      if (!socket.active) this.rest()
    })
    for (const [event, handle] of Object.entries(this.handling))
      socket.on(event, (message) => safely('SocketIoServiceService', event, undefined, () => handle(message)))
  }

  /** Ends the session's socket and forgets the login, so that nothing reopens it. */
  disconnect() {
    this.loginObject = this.connectedLogin = undefined
    this.closeSocket()
  }

  /** Starts a new series of attempts, unless the socket is connected. */
  reconnect() {
    if (this.socket?.connected) return
    this.reconnectionAttempts = 0
    this.reopen()
  }

  /** Never gives up for good: nobody would notice that trades and alerts no longer come. */
  private rest() {
    clearTimeout(this.reopening)
    this.reopening = setTimeout(() => this.reconnect(), restMilliseconds)
  }

  private closeSocket() {
    clearTimeout(this.reopening)
    this.socket?.off()
    this.socket?.disconnect()
    this.socket = undefined
    g.isSocketIOConnected = false
    g.isRedisConnected = false
  }

  /** The client reconnects by itself; a socket that is still down after the delay is replaced. */
  private onDisconnect() {
    g.isSocketIOConnected = false
    g.isRedisConnected = false
    clearTimeout(this.reopening)
    this.reopening = setTimeout(() => {
      if (!this.socket?.connected) this.reopen()
    }, settings.messageReconnectionMilliseconds)
  }

  private reopen() {
    if (g.User.sessionId && !this.isPaused) void this.initSocket(this.loginObject)
  }

  private AppSuspendResumeSubscription() {
    g.pubsub.subscribe('APPSUSPEND', () => {
      this.isPaused = true
      this.closeSocket()
    })
    g.pubsub.subscribe('APPRESUME', () => {
      this.isPaused = false
      this.reconnectionAttempts = 0
      this.reopen()
    })
    // While the network was away, all attempts may have been used up.
    g.pubsub.subscribe('NW:SWITCH', (isOnline) => isOnline && this.reconnect())
  }
}
guardMethods(SocketIoServiceService.prototype)
