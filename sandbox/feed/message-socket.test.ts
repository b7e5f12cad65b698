/*
 * Runs both sockets on one real HTTP server and connects real clients to it. The tests share that
 * server, and each connected app is remembered so that it can be disconnected at the end.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { io, type Socket } from 'socket.io-client'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { messages, mountMessages } from './message-socket'
import { mountFeed } from './server'

let server: Server
const apps: Socket[] = []
beforeAll(async () => {
  server = createServer()
  mountFeed(server, () => true)
  // "token of ZOLT01" belongs to ZOLT01; any text of another shape yields undefined and so counts
  // as no session.
  mountMessages(server, (token) => /^token of (\w+)$/.exec(token)?.[1])
  // Port 0 lets the system pick a free one, which port() reads back.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
})
afterAll(() => {
  // Open connections would keep the server from finishing its close.
  apps.forEach((app) => app.disconnect())
  server.close()
})

const port = () => (server.address() as AddressInfo).port

function connect(token: string) {
  const heard: unknown[] = []
  const socket = io(`http://127.0.0.1:${port()}/messages`, {
    transports: ['websocket'],
    reconnection: false,
  })
  apps.push(socket)
  socket.on('connect', () => socket.emit('loginAPI', { jToken: token, jRequestID: 'r', messageSocket: '' }))
  socket.on('MSG:DATA', (event) => heard.push(event))
  socket.on('MSG:MISC', (event) => heard.push(event))
  return { socket, heard }
}

test('events reach the apps of their user, and nobody without a session', async () => {
  const own = connect('token of ZOLT01')
  const other = connect('token of ZOLT02')
  const stranger = connect('guess')
  // The greeting shows that the login was handled; an event sent earlier would miss a user not yet
  // in the room.
  await vi.waitFor(() => expect([own, other].map(({ heard }) => heard.length)).toEqual([1, 1]))
  expect(own.heard).toEqual([{ MsgCode: 'REDISSTAT', Status: 1 }])
  await vi.waitFor(() => expect(stranger.socket.connected).toBe(false))

  messages.send('ZOLT01', 'TRADE', { Symbol: 'INFY' })
  messages.command('SQLITE_OFF')
  await vi.waitFor(() => expect(other.heard.at(-1)).toEqual({ MsgCode: 'SQLITE_OFF' }))
  await vi.waitFor(() =>
    expect(own.heard.slice(1)).toEqual([{ MessageType: 'TRADE', Symbol: 'INFY' }, { MsgCode: 'SQLITE_OFF' }]),
  )
  // The greeting and the command make two, so the trade for the other user did not arrive here.
  expect(other.heard).toHaveLength(2)
  expect(stranger.heard).toEqual([])
})

test('both sockets share one port', async () => {
  const prices = new WebSocket(`ws://127.0.0.1:${port()}/broadcast`)
  await new Promise((resolve) => prices.once('open', resolve))
  // Socket.IO by default ends upgrades it does not handle after one second; waiting longer shows
  // that this is switched off.
  await new Promise((resolve) => setTimeout(resolve, 1200))
  expect(prices.readyState).toBe(WebSocket.OPEN)
  prices.close()
})
