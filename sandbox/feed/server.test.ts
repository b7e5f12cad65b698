/*
 * Runs the broadcast feed on a real local socket and checks what an app would receive. The App
 * class frames and compresses requests, cuts the incoming stream back into frames, and sorts their
 * content into text messages and binary records. The tests then set prices or behaviour and wait
 * until the expected messages turn up. Server, clock, prices and behaviour are shared by the
 * tests, so leftovers of one would reach the next without the clean-up between them.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { deflateRawSync, inflateRawSync } from 'node:zlib'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { clock } from '../clock'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { behave, behaveAsUsual } from './behaviour'
import { adler32, bytesOf } from './frames'
import { feed, mountFeed } from './server'

let server: Server
beforeAll(async () => {
  clock.set('2025-06-27 10:15:30', true)
  server = createServer()
  // A token is good for one user: "token of ZOLT02" sent with the user id ZOLT01 is refused, which
  // the logon test relies on.
  mountFeed(server, (userId, token) => token === `token of ${userId}`)
  // Port 0 lets the system choose a free port; App.open() reads it back from the server's address.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
})
afterAll(() => server.close())
afterEach(() => {
  behaveAsUsual()
  prices.release()
  feed.drop()
})

/** An app that knows the protocol from its description only. */
class App {
  readonly texts: string[] = []
  /**
   * Unlike the texts, these are not emptied by answer(), so a test counts them from the start of
   * the connection.
   */
  readonly records: Buffer[] = []
  /**
   * Bytes that do not make up a whole frame yet.
   */
  private rest = Buffer.alloc(0)

  constructor(readonly socket: WebSocket) {
    socket.on('message', (data) => this.take(data as Buffer))
    // An "error" event without a listener would be thrown and fail the run.
    socket.on('error', () => undefined)
  }

  static async open(): Promise<App> {
    const { port } = server.address() as AddressInfo
    const app = new App(new WebSocket(`ws://127.0.0.1:${port}/broadcast`))
    await new Promise((resolve) => app.socket.once('open', resolve))
    return app
  }

  static async signedIn(): Promise<App> {
    const app = await App.open()
    // The logon is sent without waiting, so its answer 103 may still be on its way when this
    // returns.
    app.ask('64=101|67=ZOLT01|68=token of ZOLT01|69=|72=1|73=MOB|70=1|75=|')
    return app
  }

  /**
   * A frame is the byte 5, the body length in five digits and the body, so 87 bytes are announced
   * as "00087". The body is put together by hand because its checksum stands low byte first in an
   * eight-byte field, while ordinary zlib output ends with four bytes, high byte first.
   */
  ask(text: string): void {
    const checksum = Buffer.alloc(8)
    checksum.writeUInt32LE(adler32(bytesOf(text)))
    const body = Buffer.concat([Buffer.from([0x78, 0xda]), deflateRawSync(bytesOf(text)), checksum])
    this.socket.send(Buffer.concat([bytesOf(`\u0005${String(body.length).padStart(5, '0')}`), body]))
  }

  private take(data: Buffer): void {
    this.rest = Buffer.concat([this.rest, data])
    // One chunk may hold several frames or part of one. With a length of 100 nothing is read until
    // 106 bytes are there; what is left over waits for the next chunk.
    while (this.rest.length >= 6) {
      const length = Number(this.rest.toString('latin1', 1, 6))
      if (this.rest.length < 6 + length) return
      const body = this.rest.subarray(6, 6 + length)
      this.read(this.rest[0] === 5 ? inflateRawSync(body.subarray(2, -4)) : body)
      this.rest = this.rest.subarray(6 + length)
    }
  }

  /**
   * A body with field 50 is a row of inner messages, each with its own six-byte head, and the
   * binary record is what follows "|50=". Other bodies are text up to the first zero byte, with
   * messages parted by the character 2.
   */
  private read(body: Buffer): void {
    if (!body.includes('|50=')) {
      const [text = ''] = body.toString('latin1').split('\u0000')
      this.texts.push(...text.split('\u0002').filter(Boolean))
      return
    }
    for (let at = 0; at < body.length;) {
      const length = Number(body.toString('latin1', at + 1, at + 6))
      const message = body.subarray(at + 6, at + 6 + length)
      this.records.push(message.subarray(message.indexOf('|50=') + 4))
      at += 6 + length
    }
  }

  /** Waits for a text message with this code. */
  async answer(code: number): Promise<string> {
    const found = await vi.waitFor(
      () => {
        const text = this.texts.find((message) => message.includes(`|64=${code}|`))
        if (!text) throw new Error(`No message ${code} among ${this.texts.length}`)
        return text
      },
      { timeout: 5000 },
    )
    // Forgets the other texts too, so that a second call with the same code cannot find an old
    // answer. Messages needed later must be asked for in the order they arrive.
    this.texts.length = 0
    return found
  }
}

const share = () => {
  const found = instruments.bySymbol('RELIANCE').find(({ ExchangeSegment }) => ExchangeSegment === 'NSE_EQ')
  if (!found) throw new Error('RELIANCE is not listed')
  return found
}

test('a logon is answered with the market status, a refused one without its code and with a log-off', async () => {
  const app = await App.signedIn()
  expect(await app.answer(103)).toMatch(
    /^66=2025-06-27 101530\|64=103\|76=1\|63=VQ3\.0\|64=109\|.*\|1=1:1,7:0\|/,
  )

  const stranger = await App.open()
  stranger.ask('64=101|67=ZOLT01|68=token of ZOLT02|75=|')
  expect(await stranger.answer(103)).toBe('66=2025-06-27 101530|64=103|')
  await vi.waitFor(() => expect(stranger.socket.readyState).toBe(WebSocket.CLOSED))
})

test('a scrip is quoted at once, then at every price, until it is removed', async () => {
  const { nToken } = share()
  prices.set(share(), 2725.05)
  const app = await App.signedIn()
  app.ask(`64=201|68=token of ZOLT01|70=1|1=1$2=${nToken}|44=1|77=1|200=1|71=TOLV`)
  const quote = await app.answer(202)
  // Prices travel in hundredths: 2725.05 becomes 272505.
  expect(quote).toContain(`|1=1|2=${nToken}|9=100|15=2025-06-27 101530|14=2025-06-27 101530|12=272505|`)
  expect(quote).toMatch(/\|38=\d+\.\d\d-\d+\.\d\d\|/)

  behave({ form: 'binary' })
  prices.set(share(), 2726.1)
  await vi.waitFor(() => expect(app.records).toHaveLength(1))
  const [record = Buffer.alloc(0)] = app.records
  expect(record).toHaveLength(64)
  expect([0, 4, 16, 52].map((at) => record.readInt32LE(at))).toEqual([1, nToken, 272610, 100])

  app.ask(`64=201|68=token of ZOLT01|70=1|1=1$2=${nToken}|77=2|200=1|71=TOLV`)
  // This request is a marker: its answer shows that the removal sent before it has been handled.
  app.ask('64=105|67=ZOLT01|140=1_ZOLT01abcdef')
  expect(await app.answer(106)).toContain('|140=1_ZOLT01abcdef|')
  prices.set(share(), 2727)
  // A record for the price of 2727 would have come before this answer, so the count below needs no
  // waiting time.
  app.ask('64=105|67=ZOLT01|140=again')
  await app.answer(106)
  expect(app.records).toHaveLength(1)
})

test('the depth has five levels, best first', async () => {
  prices.set(share(), 2725.05)
  const app = await App.signedIn()
  app.ask(`64=206|68=token of ZOLT01|70=1|2=${share().nToken}|1=1|77=1|71=TOLV`)
  const depth = await app.answer(207)
  expect(depth).toContain('|14=10:15:30 2025-06-27|')
  // Skips the six characters of "|89=5|" and drops the closing bar, which would otherwise give an
  // empty sixth level.
  const levels = depth.slice(depth.indexOf('|89=5|') + 6, -1).split('|')
  expect(levels).toHaveLength(5)
  const bids = levels.map((level) => Number(/\$20=(\d+)/.exec(level)?.[1]))
  expect(bids).toEqual([...bids].sort((a, b) => b - a))
  expect(levels[0]).toMatch(/^19=\d+\$20=272505\$45=\d+\$21=\d+\$22=272510\$46=\d+$/)
})

test('nothing is lost when the network cuts and joins frames anywhere', async () => {
  behave({ ragged: true, form: 'binary', updatesPerSecond: 0 })
  // A free price could move by itself before the first change.
  prices.set(share(), 2700)
  const app = await App.signedIn()
  await app.answer(103)
  app.ask(`64=201|70=1|1=1$2=${share().nToken}|77=1|200=1|71=TOLV`)
  await app.answer(202)
  for (let i = 1; i <= 200; i++) prices.set(share(), 2700 + i)
  await vi.waitFor(() => expect(app.records).toHaveLength(200))
  // The first change, to 2701, must read 270100 and the last, to 2900, must read 290000; a lost,
  // doubled or swapped record breaks the row.
  expect(app.records.map((record) => record.readInt32LE(16))).toEqual(
    Array.from({ length: 200 }, (_, i) => 270_100 + i * 100),
  )
})

test('the market moves by itself, as fast as asked', async () => {
  // The clock is set once for all tests, so a test added below this one would no longer find the
  // fixed time.
  clock.reset()
  prices.last(share())
  behave({ updatesPerSecond: 100 })
  const app = await App.signedIn()
  app.ask(`64=201|70=1|1=1$2=${share().nToken}|77=1|200=1|71=TOLV`)
  // At 100 updates a second this takes about half a second; the longer limit leaves room for a
  // slow machine.
  await vi.waitFor(() => expect(app.records.length).toBeGreaterThan(50), { timeout: 5000 })
})
