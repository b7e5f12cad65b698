/*
 * Drives a running broker through a practice phone and checks what a client would see: encryption,
 * signing in, locked accounts, sessions, list syncing and behaviour on malformed input. All tests
 * share one broker, and a reset before each gives a new phone and a known state. Control calls set
 * up situations that the ordinary calls would not bring about, such as an expired M-PIN or a
 * failing address. Within a test the order of steps matters, since most steps change state at the
 * broker that the next one relies on.
 */
import { beforeEach, expect, test } from 'vitest'
import type { PracticePhone } from '../http/practice-phone'
import { brokerForTests } from '../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

// Tests lock accounts, replace passwords and switch settings, so without this reset one test would
// decide the outcome of the next.
beforeEach(async () => {
  phone = await broker.reset()
})

/**
 * The address names its client, ZOLT01. That lets the same text serve for the owner's own call,
 * for a call after the session has ended and for a call by another client.
 */
const holdings = '/gateway/transactional/1/v1/getStockView/ZOLT01/RETAIL/-1/%20/ZOLTAPI/1/HOLDINGS'

test('after the handshake query, body and reply are encrypted, refusals too', async () => {
  await phone.shakeHands()
  const session = await phone.signIn()
  expect(session.others.loginAllowed).toBeGreaterThan(0)

  const orders = await phone.call('GET', 'transactional/v1/orders?offset=1&limit=2&orderStatus=1')
  // Raw is the reply as it travelled and body the one made readable: payload being the sole key
  // shows that no plain field went along.
  expect(Object.keys(orders.raw)).toEqual(['payload'])
  expect(orders.body.data).toHaveLength(2)

  // A refusal takes another path than a reply: it is thrown, and unveiled has to catch it and
  // encrypt its body before passing it on. The status stays readable outside the payload.
  const refused = await phone.logIn({ password: 'Wrong@1234' })
  expect(refused).toMatchObject({ status: 401, body: { errors: 'AUTH-101' } })
  expect(Object.keys(refused.raw)).toEqual(['payload'])
})

test('a phone that knows an old key is told so, and a new handshake mends it', async () => {
  await phone.shakeHands()
  // The broker changes its key while the phone keeps the old one, so the phone's next call gets
  // 400 rather than a reply it could not read.
  await phone.control('new-key')
  expect((await phone.call('GET', 'transactional/v1/orders?offset=1')).status).toBe(400)
  const old = await phone.call(
    'POST',
    'authentication/1/v1/handshake',
    { message: 'x', version: 'old' },
    true,
  )
  expect(old.status).toBe(400)
  const fresh = broker.newPhone()
  // These two steps have no expect of their own; the test fails here if one of them throws.
  await fresh.shakeHands()
  await fresh.signIn()
})

test('three wrong passwords lock the account; a new password by one-time password opens it', async () => {
  const codes = []
  // One after another, because the count matters: the third wrong password already gets the code
  // for a locked account, and the right one in fourth place gets it too.
  for (const password of ['Wrong@1', 'Wrong@2', 'Wrong@3', 'Practice@1'])
    codes.push((await phone.logIn({ password })).body.errors)
  expect(codes).toEqual(['AUTH-101', 'AUTH-101', 'AUTH-102', 'AUTH-102'])

  const who = { user_id: 'ZOLT01', api_key: 'practice-key' }
  const { request_id } = await phone.data<{ request_id: string }>(
    'POST',
    'authentication/v1/user/verifydetails',
    {
      ...who,
      mobile_number: '9820012310',
    },
  )
  // The reset takes three linked steps: request_id from the first goes into the second, and what
  // the second returns goes as otp into the third, in place of the digits typed.
  const otp = await phone.data('POST', 'authentication/v1/user/verifyotp', {
    ...who,
    otp: '123456',
    request_id,
  })
  await phone.data('PUT', 'authentication/v1/user/password/reset', { ...who, new_password: 'Better@22', otp })
  expect((await phone.logIn({ password: 'Better@22' })).body.status).toBe('success')
})

test('the stored token lets the M-PIN log in alone, on this device only and until the password changes', async () => {
  const { session_token } = await phone.signIn()
  const quick = {
    login_type: 'MPIN',
    password: '1234',
    second_auth: session_token,
    second_auth_type: 'SESSION_TOKEN',
  }
  expect((await phone.logIn(quick)).body).toMatchObject({ status: 'success', data: { user_id: 'ZOLT01' } })
  // The token carries the client's name in its text. Changing that name to another client must not
  // make it a token of that client.
  expect(
    (await phone.logIn({ ...quick, second_auth: session_token.replace('S.ZOLT01', 'S.ZOLT02') })).status,
  ).toBe(401)
  await phone.control('client', { userId: 'ZOLT01', password: 'Better@22' })
  expect((await phone.logIn(quick)).body.errors).toBe('AUTH-122')
})

test('who is kept out by an expired M-PIN proves himself with it and sets a new one', async () => {
  await phone.control('client', { userId: 'ZOLT01', mpinExpired: true })
  // No session is opened first: the old M-PIN in the call is the proof. The wrong one gets 401 and
  // must leave the M-PIN as it was, or the second change with 1234 would fail.
  const change = (old_mpin: string) =>
    phone.call('PUT', 'authentication/v1/user/mpin', {
      user_id: 'ZOLT01',
      api_key: 'practice-key',
      old_mpin,
      new_mpin: '4321',
    })
  expect((await change('9999')).status).toBe(401)
  expect((await change('1234')).body).toMatchObject({ status: 'success', code: 's-101' })
  expect((await phone.logIn({ login_type: 'MPIN', password: '4321' })).body.status).toBe('success')
})

test('a one-time password counts once, and not without having been asked for', async () => {
  const first = (await phone.logIn({})).body.data as { register_token: string }
  const second = {
    login_type: 'TOKEN',
    password: first.register_token,
    second_auth: '123456',
    second_auth_type: 'OTP',
  }
  // The right digits fail as long as no code was sent. This failure must not use up the register
  // token, since the same request succeeds after sendotp and is refused when repeated.
  expect((await phone.logIn(second)).body.message).toBe('Incorrect OTP.')
  await phone.data('POST', 'authentication/v1/user/sendotp', { ...first, api_key: 'practice-key' })
  expect((await phone.logIn(second)).status).toBe(200)
  expect((await phone.logIn(second)).status).toBe(401)
})

test('while passwords have to be encrypted, one as typed is refused, and tokens are taken as they are', async () => {
  const { register_token } = (await phone.logIn({})).body.data as { register_token: string }
  // Token and code are fetched before the setting is switched on; afterwards the plain password
  // that yields the register token would itself be refused.
  await phone.data('POST', 'authentication/v1/user/sendotp', { register_token, api_key: 'practice-key' })
  await phone.control('setting', { key: 'APP_TDES_MODE', value: 'ON' })

  const session = 'authentication/v1/user/session'
  const forced = 'authentication/1/v1/applogin'
  const change = { old_password: 'Practice@1', new_password: 'Better@22', type: '' }
  const second = { login_type: 'TOKEN', second_auth: '123456', second_auth_type: 'OTP' }
  const requests: [taken: boolean, method: string, path: string, fields: object][] = [
    [false, 'POST', session, { login_type: 'PASSWORD', password: 'Practice@1' }],
    [false, 'POST', session, { login_type: 'MPIN', password: '1234' }],
    [false, 'POST', session, { login_type: 'FINGERPRINT', password: phone.device }],
    [false, 'POST', forced, { login_type: 'MPIN', password: '1234', forceLogin: true }],
    [false, 'PUT', 'authentication/v1/user/password', change],
    [true, 'POST', session, { ...second, password: register_token }],
    [true, 'POST', session, { login_type: 'TP_TOKEN', password: 'practice-host' }],
  ]
  for (const [taken, method, path, fields] of requests) {
    const { body } = await phone.call(method, path, { user_id: 'ZOLT01', api_key: 'practice-key', ...fields })
    const answer = taken ? { status: 'success' } : { message: 'The password must be encrypted' }
    // The second argument prints the fields of the failing row, which the shared loop would
    // otherwise hide.
    expect(body, JSON.stringify(fields)).toMatchObject(answer)
  }
})

test('where one session is allowed, the second phone is asked, and its yes ends the first', async () => {
  await phone.control('client', { userId: 'ZOLT01', oneSessionOnly: true })
  await phone.signIn()
  const other = broker.newPhone()
  await other.signIn()
  // Signing in ends without a token here, as the broker waits for consent. The call with
  // forceLogin then gives it, and the first phone's token stops working.
  expect(other.token).toBeUndefined()

  const { register_token } = (await other.logIn({})).body.data as { register_token: string }
  await other.data('POST', 'authentication/v1/user/sendotp', { register_token, api_key: 'practice-key' })
  const forced = await other.data<{ access_token: string }>('POST', 'authentication/1/v1/applogin', {
    user_id: 'ZOLT01',
    login_type: 'TOKEN',
    password: register_token,
    second_auth: '123456',
    second_auth_type: 'OTP',
    api_key: 'practice-key',
    UDID: other.device,
    forceLogin: true,
  })
  expect(forced.access_token).toMatch(/^A\.ZOLT01\./)
  expect((await phone.call('GET', holdings)).status).toBe(401)
})

test('an ended session is recognised as such, and nobody reads the holdings of another', async () => {
  await phone.signIn()
  expect((await phone.call('GET', holdings)).body.data).toHaveLength(12)
  const other = broker.newPhone()
  await other.signIn('ZOLT02')
  // This client has a valid session, so the answer is 403 and not the 401 of a missing or ended
  // one.
  expect((await other.call('GET', holdings)).status).toBe(403)

  await phone.control('expire', { userId: 'ZOLT01' })
  // The errorCode in the body, as sessionOf builds it, sets an ended session apart from a call
  // without any token, which gets 401 as well.
  expect(await phone.call('GET', holdings)).toMatchObject({
    status: 401,
    body: { data: { status: 0, errorCode: 'SESSION_EXPIRED', errorString: 'Your session has expired.' } },
  })
})

test('of two phones that change a list, the one with the old copy is refused', async () => {
  await phone.signIn()
  interface List {
    id: string
    _version: number
    _lastChangedAt: number
    sWatchListName: string
    scrips: object[]
  }
  const sync = async (since = 0) =>
    (
      await phone.data<{ watchlist: List[] }>(
        'GET',
        `nontransactional/v1/appsync/user?watchlistAt=${since}&userPrefAt=0`,
      )
    ).watchlist
  const lists = await sync()
  expect(lists.map(({ scrips }) => scrips.length)).toEqual([10, 8, 7, 200, 0])

  const [list] = lists as [List]
  const address = 'nontransactional/v1/appsync/watchlist'
  const changed = await phone.data<List>('PUT', address, { ...list, sWatchListName: 'FIRST' })
  expect(changed._version).toBe(2)
  // This sends the copy read before the first change, with its old _version, so it meets a list
  // that is now at version 2.
  const late = await phone.call('PUT', address, { ...list, sWatchListName: 'SECOND' })
  expect(late).toMatchObject({ status: 409, body: { message: 'Conditions failed.' } })

  const newest = Math.max(...lists.map(({ _lastChangedAt }) => _lastChangedAt))
  // The match demands exactly one list, so the bound is exclusive: a list last changed at newest
  // itself is not sent again. A deleted list still comes back, marked _deleted, so that other
  // phones learn of it.
  expect(await sync(newest)).toMatchObject([{ sWatchListName: 'FIRST' }])
  await phone.data('DELETE', `${address}?id=${list.id}&_version=2`)
  expect(await sync(newest)).toMatchObject([{ id: list.id, _deleted: true }])
})

test('whatever arrives, the answer is an envelope and the broker lives on', async () => {
  await phone.signIn()
  // Each row breaks another expectation: a list for a record, the name of an inherited object
  // member as login type, an object or number in the wrong place, null, a cut-off percent escape,
  // an unknown address, an unfitting method. They run in turn on one broker, so a crash would show
  // in the next row.
  const strange: [method: string, path: string, body?: unknown][] = [
    ['POST', 'authentication/v1/user/session', []],
    [
      'POST',
      'authentication/v1/user/session',
      { api_key: 'practice-key', login_type: 'constructor', user_id: {} },
    ],
    [
      'POST',
      'transactional/v1/orders/regular',
      { deviceinfo: { UDID: 'x' }, scrip_info: 7, quantity: 'many' },
    ],
    ['POST', 'transactional/v1/orders/bulkOrders', { orders: null }],
    ['PUT', 'nontransactional/v1/appsync/watchlist', null],
    ['GET', 'transactional/v1/orders/%E0%A4%A'],
    ['GET', 'nowhere/at/all'],
    ['DELETE', 'authentication/1/v1/info'],
  ]
  for (const [method, path, body] of strange) {
    const answer = await phone.call(method, path, body)
    expect([answer.status < 500, answer.body.status], `${method} ${path}`).toEqual([true, 'error'])
  }
  // Plain fetch is used because the body is cut-off JSON, which serialising a value could not
  // produce.
  const broken = await fetch(`${phone.origin}/gateway/authentication/v1/user/session`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: '{"user_id":',
  })
  expect(await broken.json()).toMatchObject({ status: 'error' })
})

test('a call can be told to fail, and another setting reaches phones that have synced before', async () => {
  // With times at 1 the fault is spent by the first sync, and the second one succeeds.
  await phone.control('fault', { call: 'appsync/tenant', status: 503, times: 1 })
  const sync = (since: number) =>
    phone.call(
      'GET',
      `nontransactional/v1/appsync/tenant?tenantId=1&watchlistGlobalAt=${since}&appInfoAt=${since}&msgInfoAt=${since}`,
    )
  expect((await sync(0)).status).toBe(503)
  expect((await sync(0)).status).toBe(200)
  const now = Date.now()
  await phone.control('setting', { key: 'APP_MPIN_LEN', value: '6' })
  // Asking from one millisecond before now still catches a change stamped in the same millisecond.
  // The single row shows that unchanged settings are not sent again.
  expect((await sync(now - 1)).body.data).toMatchObject({
    app_info: [{ sParamName: 'APP_MPIN_LEN', sParamValue: '6', sTenantId: '1' }],
    msg_info: [],
  })
})
