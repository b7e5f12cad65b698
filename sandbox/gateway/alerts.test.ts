/*
 * Takes price alerts through their whole life on a practice broker: set, triggered, changed,
 * deleted and expired. Requests go over HTTP as a phone sends them, and a socket listens for the
 * message sent when an alert goes off. Both tests use the same signed-in phone, and the second
 * counts on the first having emptied the list.
 */
import { io } from 'socket.io-client'
import { beforeAll, expect, test, vi } from 'vitest'
import { share } from '../accounts/practice-clients'
import { PracticePhone } from '../http/practice-phone'
import { prices } from '../market/prices'
import { brokerForTests } from '../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

beforeAll(async () => {
  phone = await broker.reset()
  await phone.signIn('ZOLT02')
}, 30_000)

type Row = Record<string, unknown>
const itc = share('ITC')
const scrip = { marketsegment: 1, token: String(itc.nToken) }
/**
 * The value matters when the right side is "USE_VALUE"; between two figures it stays 0.
 */
const alert = (field: string, operator: string, compared: string, value = 0) => ({
  condition: [{ operand1: { ...scrip, field }, operand2: { ...scrip, field: compared, value }, operator }],
  data: { remarks: 'ITC', symbol: 'ITC', alertType: 'PRICE', category: 'EQ' },
  expiration: 'GTC',
})
const list = () => phone.data<Row[]>('GET', 'alerts/1/v2/alerts/getUserAlerts/ZOLT02')
const set = (body: object, method = 'POST') => phone.call(method, 'alerts/1/v2/alerts/setScripAlert', body)
const setPrice = (price: number) => phone.control('price', { exchange: 'NSE_EQ', token: itc.nToken, price })

test('an alert goes off when the price passes, by message and on the list, and waits anew when changed', async () => {
  const heard: Row[] = []
  const socket = io(`${phone.origin}/messages`, { transports: ['websocket'] })
  socket.on('MSG:DATA', (message: Row) => heard.push(message))
  // The listener is in place before the login is sent, and the test waits for it, since an alert
  // that went off earlier might not be heard.
  const ready = new Promise((resolve) => socket.once('MSG:MISC', resolve))
  socket.on('connect', () => socket.emit('loginAPI', { jToken: phone.token }))
  await ready

  // Well above the lowest price of the year.
  const base = Math.round(prices.close(itc))
  await setPrice(base)
  // Values are in hundredths: with a base of 400 the alert waits for 410, written as 41000.
  await set(alert('LASTTRADEDPRICE', '>=', 'USE_VALUE', (base + 10) * 100))
  // The mixed case checks that names of figures are read in any case.
  await set(alert('LastTradedPrice', '<', 'LifeTimeLow'))
  expect((await set(alert('COLOUR', '>=', 'USE_VALUE', 1))).status).toBe(400)
  expect((await list()).map(({ triggered }) => triggered)).toEqual([0, 0])

  await setPrice(base + 10)
  // The list has the newest first, so the alert on the yearly low, set second, comes out first.
  const [low, high] = await list()
  expect([low?.triggered, high?.triggered]).toEqual([0, 1])
  // The array must match in length too, so a second message for the same alert would fail here.
  await vi.waitFor(() =>
    expect(heard).toMatchObject([
      { MessageType: 'ALERT', alertId: high?.serverAlertId, data: { symbol: 'ITC' } },
    ]),
  )
  socket.disconnect()

  // The price stands at base + 10, below the new limit, so the changed alert has to show as
  // waiting.
  await set(
    { ...alert('LASTTRADEDPRICE', '>=', 'USE_VALUE', (base + 20) * 100), serverAlertId: high?.serverAlertId },
    'PUT',
  )
  expect((await list()).map(({ triggered }) => triggered)).toEqual([0, 0])

  // Far below the yearly low: the other alert goes off now, while the one waiting for a rise stays
  // quiet.
  await setPrice(100)
  expect(await list()).toMatchObject([{ serverAlertId: low?.serverAlertId, triggered: 1 }, { triggered: 0 }])

  await phone.data('POST', 'alerts/1/v2/alerts/deleteScripAlert', {
    data: [{ serverAlertId: low?.serverAlertId }],
  })
  await phone.data('DELETE', `alerts/1/v1/alerts/setScripAlert/ZOLT02/${String(high?.serverAlertId)}`)
  expect(await list()).toEqual([])
  expect((await phone.call('GET', 'alerts/1/v2/alerts/getUserAlerts/ZOLT01')).status).toBe(403)
})

test('an alert without a value, or of a guest, is refused; one for today only is gone tomorrow', async () => {
  // An expiration other than "GTC" means today. The limit of 900,000 is out of reach, so just the
  // date can remove the alert.
  const daily = { ...alert('LASTTRADEDPRICE', '>=', 'USE_VALUE', 90_000_000), expiration: -1 }
  for (const value of [0, -5])
    expect((await set(alert('BIDPRICE', '<', 'USE_VALUE', value))).status).toBe(400)
  await set(daily)
  await set({ ...daily, expiration: 'GTC' })
  // One day in milliseconds.
  await phone.control('clock', { advance: 86_400_000 })
  expect(await list()).toMatchObject([{ expiration: 'GTC' }])

  const guest = new PracticePhone(phone.origin)
  await phone.control('guests', { withoutOtp: true })
  const { access_token } = await guest.data<{ access_token: string }>(
    'POST',
    'authentication/1/v1/setGuestRegDetail',
    { mobile: '9000000066' },
  )
  guest.token = access_token
  // The body is a valid one, so the refusal can come from nothing but being a guest.
  expect((await guest.call('POST', 'alerts/1/v2/alerts/setScripAlert', daily)).status).toBe(403)
})
