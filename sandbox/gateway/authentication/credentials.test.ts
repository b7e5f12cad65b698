/*
 * Drives the broker's credential routes over HTTP as an app would: password reset and change,
 * M-PIN, authenticator, web login by scanned code, and guest entry. The helpers ask for a one-time
 * password, trade it for a token and send that token with the change, and they reduce an answer to
 * "success" or its refusal text. Expiry, lock counts and trust in guests are set through the
 * phone's control calls. The broker keeps state between calls, so the order of steps within a test
 * matters.
 */
import { beforeEach, expect, test } from 'vitest'
import type { PracticePhone } from '../../http/practice-phone'
import { brokerForTests } from '../../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

// Without the reset, the second test would start with Better@22, which the first one leaves
// behind, and its old password Practice@1 would be wrong.
beforeEach(async () => {
  phone = await broker.reset()
})

const who = { user_id: 'ZOLT01', api_key: 'practice-key' }
const user = 'authentication/v1/user'

async function requestOtp(): Promise<string> {
  const details = { ...who, mobile_number: '9820012310' }
  return (await phone.data<{ request_id: string }>('POST', `${user}/verifydetails`, details)).request_id
}
/**
 * A code is forgotten once it has matched, so every call has to ask for a new one before verifying
 * it.
 */
const otpToken = async () =>
  phone.data<string>('POST', `${user}/verifyotp`, { ...who, otp: '123456', request_id: await requestOtp() })

const asked = async (method: string, path: string, body: object) => {
  const answer = await phone.call(method, `${user}/${path}`, { ...who, ...body })
  return answer.body.status === 'success' ? 'success' : answer.body.message
}

test('only a verified one-time password resets a password, and an old one stays refused', async () => {
  const reset = (new_password: string, otp: string) => asked('PUT', 'password/reset', { new_password, otp })
  // The request id only shows that a code was asked for. A reset wants the token that verifyotp
  // gives in exchange.
  expect(await reset('Better@22', await requestOtp())).toBe('Incorrect OTP.')

  expect(await reset('Better@22', await otpToken())).toBe('success')
  // Tokens are signed over the password too, so one made before the successful reset would no
  // longer match. This step needs its own.
  expect(await reset('Practice@1', await otpToken())).toBe('1|Password already used')

  const late = await otpToken()
  await phone.control('expire-otps')
  expect(await reset('Better@33', late)).toBe('Incorrect OTP.')
})

test('a change of the password is refused with the texts that the app knows', async () => {
  const change = (old_password: string, new_password = 'Better@22') =>
    asked('PUT', 'password', { old_password, new_password })
  await phone.control('client', { userId: 'ZOLT01', passwordExpired: true })
  expect(await change('Practice@0')).toBe('Incorrect Old/Previous password')
  // A right old password with a refused new one does not clear the count: it stays at 1, and the
  // next two wrong ones make it 2 and then 3, which locks.
  expect(await change('Practice@1', 'Practice@1')).toBe('1|Password already used')
  expect(await change('Practice@0')).toBe('Incorrect Old/Previous password')
  expect(await change('Practice@0')).toMatch(/^Your account has been locked due to too many attempts\. /)
  expect(await change('Practice@1')).toMatch(/^Your account has been locked/)
  await phone.control('client', { userId: 'ZOLT01', wrongPasswords: 0 })
  expect(await change('Practice@1')).toBe('success')
})

test('an M-PIN may not be one of the last five', async () => {
  const set = async (mpin: string) => asked('POST', 'mpin/verifyotp', { mpin, otp: await otpToken() })
  expect(await set('1234')).toBe('MPIN cannot be same as last 5 mpin')
  for (const mpin of ['1111', '2222', '3333', '4444']) expect(await set(mpin)).toBe('success')
  // The last five are now 1234, 1111, 2222, 3333 and 4444. Setting 5555 pushes 1234 out, so it is
  // accepted again below.
  expect(await set('1234')).toBe('MPIN cannot be same as last 5 mpin')
  expect(await set('5555')).toBe('success')
  expect(await set('1234')).toBe('success')
})

test('an authenticator counts from its first correct code, not from the set-up that was left', async () => {
  const hasTotp = async () => ((await phone.logIn({})).body.data as { totp_enabled: boolean }).totp_enabled
  await phone.signIn()
  const { qrImg } = await phone.data<{ qrImg: string }>('POST', `${user}/registertotp`, {
    ...who,
    otp: await otpToken(),
  })
  expect(qrImg).toMatch(/^data:image\/svg\+xml,/)
  expect(await hasTotp()).toBe(false)

  const wrong = await phone.call('POST', `${user}/verifytotp`, { second_auth: '000000' })
  expect([wrong.status, await hasTotp()]).toEqual([400, false])
  await phone.data('POST', `${user}/verifytotp`, { second_auth: '123456' })
  expect(await hasTotp()).toBe(true)
})

test('the web login lets in who scans its code, and nobody with another', async () => {
  await phone.signIn()
  const scan = async (qrCodeToken: string) =>
    (await phone.call('POST', `${user}/totp/verify`, { qrCodeToken })).status
  const page = await fetch(`${phone.origin}/pages/web-login`)
  const token = /id="token">(\w+)</.exec(await page.text())?.[1] ?? ''
  // The awaits in the array run from left to right: a foreign code fails, the page's token works,
  // and the same token fails the second time because it is spent.
  expect([await scan('https://elsewhere.example'), await scan(token), await scan(token)]).toEqual([
    400, 200, 400,
  ])
  expect(await (await fetch(page.url)).text()).toContain('ZOLT01 is signed in')
})

test('a guest gets a one-time password, unless the broker trusts the number', async () => {
  const guest = { mobile: '9000000055', userId: '9000000055', reqType: 1 }
  const register = () => phone.data('POST', 'authentication/1/v1/setGuestRegDetail', guest)
  expect(await register()).toBe('')
  await phone.control('guests', { withoutOtp: true })
  expect(await register()).toMatchObject({
    access_token: expect.stringMatching(/^A\.9000000055\./) as string,
  })
})
