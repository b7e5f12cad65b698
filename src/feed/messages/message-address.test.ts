/*
 * Runs a real socket.io server and checks that the service's login arrives in the namespace given
 * by the address's path, with the address's query in the handshake.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { expect, test, vi } from 'vitest'
import { SocketIoServiceService } from './message-socket'

test.for([
  ['', '/', undefined],
  ['/orders', '/orders', undefined],
  ['/?tenant=42', '/', '42'],
] as const)(
  'a server with default settings gets the login at "%s"',
  async ([rest, namespace, tenant], { onTestFinished }) => {
    // Port 0 picks a free port, which is known only once the server listens.
    const http = createServer().listen(0, '127.0.0.1')
    await once(http, 'listening')
    const server = new Server(http)
    const service = new SocketIoServiceService()
    onTestFinished(async () => {
      // The client goes first, so that it doesn't try to reconnect to a closing server.
      service.disconnect()
      await server.close()
    })
    const logins: unknown[] = []
    server.of(namespace).on('connection', (socket) => {
      socket.on('loginAPI', ({ jToken }) => logins.push([jToken, socket.handshake.query.tenant]))
    })

    const messageSocket = `http://127.0.0.1:${(http.address() as AddressInfo).port}${rest}`
    await service.initSocket({ jToken: 'asha', jRequestID: '1', messageSocket })
    // Ends before Vitest's default limit of 5000, so a failure shows the logins received.
    await vi.waitFor(() => expect(logins).toEqual([['asha', tenant]]), 4000)
  },
)
