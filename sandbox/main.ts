import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { resetClients } from './accounts/practice-clients'
import { sessions } from './accounts/sessions'
import { underFaults } from './control/faults'
import { onEvent } from './exchange/events'
import { openExchange } from './exchange/exchange'
import { messages, mountMessages } from './feed/message-socket'
import { feed, mountFeed } from './feed/server'
import { setting } from './gateway/masters'
import { builtApp } from './http/built-app'
import { findRoutes } from './http/route-files'
import { Refusal, Router, type Call } from './http/router'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const brokers = /^\/(gateway|content|broadcast|socket\.io|pages|control)(\/|$)/
const sockets = /^\/(broadcast|socket\.io\/)/
/** Tests build the app into a folder of their own. */
const app = builtApp(resolve(process.env.APP_DIR ?? here('../dist')))

const everythingElse = (call: Call) => {
  if (brokers.test(call.path)) throw new Refusal(404, `There is nothing at ${call.path}`)
  return app(call)
}

/** Opens everything on one port of this machine, 0 for any that is free. */
export async function startBroker(port: number): Promise<{ port: number; stop: () => Promise<void> }> {
  resetClients()
  const router = new Router().add(await findRoutes(here('.')))
  for (const method of ['GET', 'POST', 'PUT', 'DELETE'] as const)
    router.add([{ method, path: '/*file', handle: everythingElse }])

  const server = createServer((request, response) => {
    underFaults(request, response, (to) => router.answer(request, to)).catch((error: unknown) => {
      console.error(`${request.method} ${request.url}`, error)
      response.destroy()
    })
  })
  // After a long piece of work the timer of an idle connection would close it over a request that waits there.
  server.keepAliveTimeout = 0
  mountFeed(server, mayHearPrices)
  mountMessages(server, (token) => sessions.find(token)?.client.userId)
  server.on('upgrade', (request, socket) => {
    if (!sockets.test(request.url ?? '')) socket.destroy()
  })
  onEvent((userId, kind, message) => messages.send(userId, kind, message))
  const close = openExchange()
  await listen(server, port)
  return {
    port: (server.address() as AddressInfo).port,
    stop: () => {
      close()
      const drop = () => {
        server.closeAllConnections()
        // Those that have become web sockets are no longer the server's own.
        feed.drop()
        messages.drop()
      }
      // A connection that is just becoming a web socket belongs to neither.
      const again = setInterval(drop, 100)
      return new Promise((resolve) => {
        server.close(() => {
          clearInterval(again)
          resolve()
        })
        drop()
      })
    },
  }
}

/** Guests and people who are signed out listen without a token, as long as the broker lets prices stream freely. */
const mayHearPrices = (userId: string, token: string) =>
  token ? sessions.findByFeedToken(token)?.client.userId === userId : setting('APP_FREE_STREAMING') === 'ON'

const listen = (server: Server, port: number) =>
  new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  startBroker(Number(process.env.PORT ?? 8101)).then(
    ({ port }) => console.log(`The practice broker listens on http://127.0.0.1:${port}`),
    (error: unknown) => {
      const inUse = error instanceof Error && 'code' in error && error.code === 'EADDRINUSE'
      console.error(inUse ? 'The practice broker cannot start: its port is in use.' : error)
      process.exit(1)
    },
  )
}
