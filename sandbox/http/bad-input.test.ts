/*
 * Feeds a running broker broken input in three ways: wrong values handed straight to the route
 * handlers, malformed requests as raw bytes, and senseless frames on the broadcast socket. The
 * first test finds the routes by itself, makes one good call to learn which fields each handler
 * reads, and then spoils those fields one at a time. Broker and tests share one process, so
 * clients, sessions and clock imported here are the ones the broker works with. The tests also
 * share that one broker, which is therefore reset after routes that may have changed it.
 */
import { connect } from 'node:net'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { clients } from '../accounts/client'
import { share } from '../accounts/practice-clients'
import { sessions } from '../accounts/sessions'
import { clock, DAY } from '../clock'
import { issues } from '../corporate/issues'
import { look } from '../exchange/exchange'
import { setting } from '../gateway/masters'
import { startBroker } from '../main'
import { PracticePhone } from './practice-phone'
import { findRoutes } from './route-files'
import { Refusal, type Call, type Route } from './router'

let broker: Awaited<ReturnType<typeof startBroker>>
beforeAll(async () => {
  // Port 0 lets the system pick a free port; the requests below read the real one from the broker.
  broker = await startBroker(0)
  await reset()
})
/**
 * The fixed time matters to the good fields: their start dates, such as 28-06-2025 and 2025-07-05,
 * must still lie ahead.
 */
const reset = () =>
  new PracticePhone(`http://127.0.0.1:${broker.port}`).control('reset', {
    time: '2025-06-27 11:00',
    stopped: true,
  })

afterAll(() => broker.stop())

type Fields = Record<string, unknown>

/** A right value for every field by which a call decides whether to go on. */
function goodFields(): Fields {
  // Calls name the same token in different ways, so one record carries it under all of these
  // names.
  const token = share('ITC').nToken
  const scrip = { exchange: 'NSE_EQ', scrip_token: token, mkt: 'NSE_EQ', token, Token: token, nToken: token }
  const order = {
    scrip_info: scrip,
    transaction_type: 'BUY',
    product_type: 'DELIVERY',
    order_type: 'RL-MKT',
    quantity: 1,
  }
  const leg = { ...scrip, MarketSegmentId: 1, mktSegmentId: 1, ProductType: 'D', Quantity: 1, quantity: 1 }
  const operand = { marketsegment: 1, token, field: 'LASTTRADEDPRICE' }
  const [issue] = issues().open
  // One record serves all routes, each of which picks out what it knows. Where names repeat, the
  // later entry wins.
  return {
    ...scrip,
    ...order,
    ...leg,
    MktSegId: 1,
    mktSegid: 1,
    userId: 'ZOLT01',
    user_id: 'ZOLT01',
    call: 'nothing',
    deviceinfo: { UDID: 'test' },
    api_key: 'practice-key',
    login_type: 'PASSWORD',
    password: 'Practice@1',
    orders: [order],
    type: '2L',
    leg_details: [order, order],
    LegDetails: [leg],
    legDetails: [leg],
    scrips: [leg],
    main_leg: { quantity: 1 },
    stoploss_leg: { legs: [{ trigger_price: 1 }] },
    profit_leg: { legs: [{ price: 900 }] },
    old_product_type: 'INTRADAY',
    new_product_type: 'DELIVERY',
    validity: 'GTD',
    validity_days: 5,
    amount: 500,
    condition: [{ operand1: operand, operand2: operand, operator: '>' }],
    sWatchListName: 'A',
    ordercartName: 'A',
    SchemeCode: 'DECCAN-101G',
    ToSchemeCode: 'COAST-137G',
    mfschemecode: 'DECCAN-101G',
    OrderType: 'P',
    Amount: 5000,
    Unit: 1,
    NOOfInstallment: 6,
    SIPStartDate: '2025-07-05',
    SWPStartDate: '2025-07-05',
    MandateType: 'E',
    BankId: 'B1',
    BankAccountNo: '50100012345678',
    profile_id: '-1',
    profile_name: 'A',
    IPOCode: issue?.code,
    AppCategoryCode: 'RETAIL',
    UpiId: 'a@b',
    Bids: [{ Cutoff: true, Qty: issue?.lot }],
    frequency_details: { frequency_type: 'DAILY', no_of_installments: 5, frequency_start_date: '28-06-2025' },
    quantity_or_value: 1,
    STPStartDate: '2025-07-05',
    transferAmount: 5,
    moveToProductID: '2',
    mobile: '9000000001',
    tenantId: '1',
    title: 'A',
    text: 'A',
  }
}

function goodSteps(): Record<string, string | undefined> {
  const token = share('ITC').nToken
  // If no order has a family the id stays undefined, and callOf puts '1' in its place.
  const id = clients.find('ZOLT01')?.ledger.orders.find(({ family }) => family)?.id
  const days = { from: '01-Jun-2025', to: '30-Jun-2025' }
  return {
    ...days,
    id,
    token: String(token),
    segment: 'NSE_EQ',
    user: 'ZOLT01',
    symbol: 'ITC',
    text: 'ITC',
    key: 'SCAN_1',
  }
}

/**
 * Paths and queries can carry nothing but text. Some of these are names that plain objects
 * inherit, and some look like dates without being any.
 */
const badTexts = [
  '',
  '-1',
  '0.5',
  '1e308',
  '__proto__',
  'constructor',
  '99-99-9999',
  '31-Dec-9999',
  '2025-13-45',
]
/**
 * The last value has a toString and a valueOf that are not functions, so turning it into text or a
 * number throws.
 */
const badValues = [...badTexts, null, -1, 1e308, [], [null], { toString: 1, valueOf: 1 }]

/** Hands a record over, and notes the way to every field that is asked of it. */
function watched(value: unknown, asked: Set<string>, way: string): unknown {
  if (typeof value !== 'object' || value === null) return value
  return new Proxy(value, {
    get(target, name) {
      // Symbols, length and inherited names such as the map of an array are passed through without
      // a note, since they are not fields of the request.
      if (typeof name !== 'string' || (name in target && !Object.hasOwn(target, name)) || name === 'length')
        return Reflect.get(target, name) as unknown
      // Fields that are missing are noted too, because the handler asked for them and a caller
      // could send them.
      asked.add(`${way}.${name}`)
      // Nested records are wrapped in turn, so reading the device of an order notes
      // body.deviceinfo and then body.deviceinfo.UDID.
      return watched(Reflect.get(target, name), asked, `${way}.${name}`)
    },
  })
}

function callOf({ method, path }: Route, token: string): Call {
  const steps = goodSteps()
  const names = path.match(/(?<=\/[:*])\w+/g) ?? []
  const fields = goodFields()
  const texts = Object.entries(fields).filter(([, value]) => typeof value !== 'object')
  return {
    method,
    path,
    bytes: Buffer.alloc(0),
    body: JSON.parse(JSON.stringify(fields)) as unknown,
    params: Object.fromEntries(names.map((name) => [name, steps[name] ?? '1'])),
    query: Object.fromEntries(texts.map(([name, value]) => [name, String(value)])),
    headers: {
      authorization: `Bearer ${token}`,
      jtenanttoken: '1',
      jtenantid: '1',
      'x-api-key': `${setting('APP_X_API_KEY_PREFIX')}_1`,
    },
  }
}

function spoil(call: Call, way: string, value: unknown): void {
  const steps = way.split('.')
  const last = steps.pop() ?? ''
  // For body.deviceinfo.UDID the walk ends at the device record and replaces its UDID; for body
  // alone the holder is the call itself. If the way leads to no object, nothing is changed.
  const holder = steps.reduce<unknown>((found, step) => (found as Fields | undefined)?.[step], call)
  if (typeof holder === 'object' && holder) Object.assign(holder, { [last]: value })
}

test('whatever stands in a field of any call, it is answered or refused, and the market lives on', async () => {
  const routes = await findRoutes(fileURLToPath(new URL('..', import.meta.url)))
  // Failures are gathered, not thrown, so that one run names every route and value that went
  // wrong.
  const failures: string[] = []
  // These take long, and have no fields.
  for (const route of routes.filter(({ path }) => !/new-key|new-master|scripbatch|SM\.zip/.test(path))) {
    const attempt = async (change: (call: Call) => void, what: string) => {
      // Client and session are fetched anew for each attempt, as an earlier call may have ended
      // the session.
      const client = clients.find('ZOLT01')
      const call = callOf(route, client ? sessions.open(client, 'test').token : '')
      change(call)
      try {
        // The answer is also turned into JSON, since one that cannot be written out would fail on
        // its way to the phone.
        JSON.stringify(await route.handle(call))
      } catch (error) {
        if (!(error instanceof Refusal)) failures.push(`${route.path} ${what}: ${String(error)}`)
      }
    }
    // The body is on the list from the start, so it is also replaced as a whole, even by a
    // handler's least expected kinds such as null or a list.
    const asked = new Set(['body'])
    await attempt((call) => {
      for (const part of ['params', 'query', 'body'] as const)
        Object.assign(call, { [part]: watched(call[part], asked, part) })
    }, 'as it should be')
    // A call that keeps the whole record asks for everything.
    for (const way of [...asked].slice(0, 40))
      for (const value of way.startsWith('body') ? badValues : badTexts)
        await attempt((call) => spoil(call, way, value), `${way} = ${JSON.stringify(value)}`)
    // Routes that only read skip the jump in time and the reset.
    if (route.method === 'GET') continue
    // What was taken today must not be the death of a later morning.
    clock.advance(40 * DAY)
    expect(look, route.path).not.toThrow()
    // Without this the next route would start 40 days later, with whatever the spoiled calls left
    // behind.
    await reset()
  }
  expect(failures).toEqual([])
}, 600_000)

/** Bytes as no decent client would send them. */
const rawly = (request: string) =>
  new Promise<string>((resolve, reject) => {
    let answer = ''
    const socket = connect(broker.port, '127.0.0.1', () => socket.write(request))
    socket.on('data', (data) => (answer += String(data)))
    // The answer counts as complete when the socket closes, which relies on the connection: close
    // header in every request below.
    socket.on('close', () => resolve(answer)).on('error', reject)
  })

/**
 * The length is counted in characters, which equals bytes only as long as the bodies are plain
 * ASCII. Extra headers must bring their own line end.
 */
const request = (line: string, body = '', more = '') =>
  `${line} HTTP/1.1\r\nhost: x\r\nconnection: close\r\ncontent-type: application/json\r\n${more}content-length: ${body.length}\r\n\r\n${body}`

// The cases are JSON that breaks off, a plain body under the x-bts-enc header, lists nested 50,000
// deep, a broken percent escape, a target that is no path, an unknown path, and a method that is
// not served.
test.each([
  [400, request('POST /gateway/loggerservice/log', '{"half":')],
  [400, request('POST /gateway/loggerservice/log', '{"payload":"x"}', 'x-bts-enc: 1\r\n')],
  [400, request('POST /gateway/loggerservice/log', `{"deep":${'['.repeat(50_000)}${']'.repeat(50_000)}}`)],
  [400, request('GET /gateway/nontransactional/v1/watchListByUser/%E0%A4%A')],
  [400, request('OPTIONS *')],
  [404, request('GET /gateway//')],
  [405, request('PATCH /gateway/loggerservice/log')],
])('a broken request gets %i in the error envelope (%#)', async (status, bytes) => {
  // The pattern fixes the status at the very start and lets [^]* run across the line breaks of the
  // headers to the envelope.
  expect(await rawly(bytes)).toMatch(new RegExp(`^HTTP/1.1 ${status} [^]*\\{"status":"error","message":"`))
})

test('a socket that talks nonsense is closed, and nobody else notices', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  for (const frame of [
    'text',
    Buffer.alloc(0),
    Buffer.from('\u0005\u00e9\u00e9\u00e9'),
    Buffer.alloc(200_000),
  ]) {
    // Nothing here closes the socket, so the promise settles only if the broker ends the
    // connection; otherwise the test runs into its time limit.
    const socket = new WebSocket(`ws://127.0.0.1:${broker.port}/broadcast`)
    await new Promise((resolve) =>
      socket
        .on('open', () => socket.send(frame))
        .on('close', resolve)
        .on('error', resolve),
    )
  }
  // A normal call after all the frames shows that the broker itself is still serving.
  expect(await rawly(request('GET /control/ready'))).toContain('"ready":true')
})
