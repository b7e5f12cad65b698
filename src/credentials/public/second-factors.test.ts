// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import { savedUser, saveUser, type SavedUserRecord } from '@/shell/public/login/saved-user'
import { disableFingerprint, enableFingerprint } from './fingerprint-login'
import { disableTotp } from './totp'

const call = vi.hoisted(() => vi.fn())
vi.mock('@/core/http', async (load) => ({
  ...(await load<object>()),
  HttpService: { postJson: call, deleteJson: call },
}))
vi.mock('@/core/log', async (load) => ({ ...(await load<object>()), logError: vi.fn() }))

const user = { userId: 'A1', groupId: 'RETAIL', Fingerprint: 'Y', MPINEnable: 'N', TOTPEnable: 'Y' }

beforeEach(async () => {
  call.mockReset().mockResolvedValue({ status: 'success', message: 'Done' })
  g.User = Object.assign(new clsUser(), { userId: 'A1' })
  d.DeviceUDID = 'phone'
  await saveUser(user as SavedUserRecord)
})

test('switching off reaches the gateway and then the phone', async () => {
  await disableFingerprint()
  expect(call.mock.lastCall?.[2]).toEqual({
    groupId: 'RETAIL',
    userId: 'A1',
    deviceType: g.DeviceType,
    loginType: 'fingerprint',
    type: 'fng',
    udid: 'NULL',
  })
  expect(await disableTotp()).toBe('Done')
  expect(await savedUser('A1')).toMatchObject({ Fingerprint: 'N', TOTPEnable: 'N', MPINEnable: 'N' })
})

test.each([{ status: 1 }, { status: 'Success' }, {}])('%j switches fingerprint login off', async (answer) => {
  call.mockResolvedValue(answer)
  await disableFingerprint()
  expect(await savedUser('A1')).toMatchObject({ Fingerprint: 'N' })
})

test.each([
  ['an answer that refuses', () => call.mockResolvedValue({ status: 'error' })],
  ['a broken line', () => call.mockRejectedValue({ status: 0, msg: '', error: undefined })],
])('after %s the phone still knows both as on', async (_, prepare) => {
  prepare()
  await expect(disableFingerprint()).rejects.toBeDefined()
  await expect(disableTotp()).rejects.toBeDefined()
  expect(await savedUser('A1')).toMatchObject({ Fingerprint: 'Y', TOTPEnable: 'Y' })
})

test('a phone without an id sends nothing: its request would switch fingerprint login off', async () => {
  d.DeviceUDID = ''
  await expect(enableFingerprint(user as SavedUserRecord, 'token')).rejects.toContain('no id')
  expect(call).not.toHaveBeenCalled()
})
