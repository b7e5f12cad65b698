import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { BrowserService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import type { HttpService } from '@/core/http'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { build } from '@/core/state/build'
import { CommonMethods } from '.'

const answering = (reply: object) => ({ getJson: async () => reply }) as unknown as typeof HttpService

beforeEach(() => {
  g.dConfigMaster.Clear()
  g.User = Object.assign(new clsUser(), { userId: 'A1', groupId: 'HO', OCToken: 'a+b/$&=' })
  g.defaultTheme = 'light'
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

describe('when money cannot be moved', () => {
  const setting = {
    PG_DOWNTIME_WHEN: c.C_S_PG_DOWNTIME_WHEN_All_WEEKDAYS,
    PG_DOWNTIME_1: '00:00-00:01',
    PG_DOWNTIME_MESSAGE: 'No deposits {0}{1}{2}',
    PGW_DOWNTIME_1: '09:00-09:30',
    PGW_DOWNTIME_2: '15:00-15:30',
    PGW_DOWNTIME_MESSAGE: 'No withdrawals {0} {1} {2}',
    PGW_DOWNTIME_HOLIDAY_MESSAGE: 'Closed today',
  }
  const holidays = answering({ status: true, result: [{ dtNonBusinessDate: '2024-06-17T00:00:00.000Z' }] })
  const deposits = 'No deposits 00:00-00:01'

  // The 9th is a Sunday, the 17th a holiday.
  test.each([
    ['FW', c.C_S_PG_DOWNTIME_WHEN_ALL_DAYS, '07T15:30', 'No withdrawals 09:00-09:30 & 15:00-15:30'],
    ['FW', c.C_S_PG_DOWNTIME_WHEN_ALL_DAYS, '09T15:31', ''],
    ['FW', c.C_S_PG_DOWNTIME_WHEN_All_WEEKDAYS, '09T16:00', 'Closed today'],
    ['FW', c.C_S_PG_DOWNTIME_WHEN_EXCLUDING_EQ_HOLIDAYS, '17T16:00', 'Closed today'],
    ['FW', c.C_S_PG_DOWNTIME_WHEN_EXCLUDING_EQ_HOLIDAYS, '09T16:00', ''],
    ['FW', c.C_S_USE_PG, '09T16:00', deposits],
    ['FW', 'NEVER', '07T15:30', ''],
    ['FA', c.C_S_PG_DOWNTIME_WHEN_ALL_DAYS, '09T16:00', deposits],
    ['FA', c.C_S_PG_DOWNTIME_WHEN_ALL_DAYS, '07T15:30', ''],
  ])('%s with withdrawals down on %s, in June at %s', async (mode, PGW_DOWNTIME_WHEN, time, message) => {
    vi.stubEnv('TZ', 'Asia/Kolkata')
    vi.useFakeTimers({ now: new Date(`2024-06-${time}+05:30`) })
    g.dConfigMaster.Add('APP_ZOLT_SETTING', JSON.stringify({ ...setting, PGW_DOWNTIME_WHEN }))
    const answer = await CommonMethods.GetPGDownTime(holidays, mode)
    expect(answer).toEqual({ IsDownTime: !!message, PGDowntimeMsg: message })
  })

  test('a setting that cannot be read gives no answer', async () => {
    g.dConfigMaster.Add('APP_ZOLT_SETTING', '{')
    await expect(CommonMethods.GetPGDownTime(holidays, 'FA')).rejects.toThrow()
  })
})

test('links carry the session as it is, and their query encoded', () => {
  expect(CommonMethods.createDynamicUrl('u={UID}&s={SESSION}&t={THEME}&r={REQUESTTYPE}')).toBe(
    'u=A1&s=a+b/$&=&t=L&r={REQUESTTYPE}',
  )
  g.PellowPGQSMode = 1
  expect(CommonMethods.createPGURL('a=1', 'base?x=2')).toBe('base?enct=eD0yJmE9MQ==&Mode=1')
  expect(CommonMethods.EncodeToBase64('₹\r\n')).toBe(Buffer.from('₹\n').toString('base64'))
})

test('the pledge page opens only where the broker has one', () => {
  const openBrowser = vi.fn()
  const open = () => CommonMethods.pledgeBrowserRequest({ openBrowser } as unknown as typeof BrowserService)
  open()
  g.dConfigMaster.Add('APP_PELLOW_URL', 'https://broker.example/')
  open()
  expect(openBrowser.mock.calls).toEqual([['', expect.stringContaining('example/pledge?type=1&enct='), 1]])
  const query = atob(openBrowser.mock.calls[0]![1].split('enct=')[1])
  expect(query).toMatch(/^UserId=A1&GroupId=HO&Product=ZOLT&ManagerIP=.*&theme=L&SessionId=a\+b/)
})

test.each([
  ['1', false, '2024-Jun-7 08:00:00', true],
  ['2', false, '2024-Jun-7 08:00:00', false],
  ['2', false, '2024-Jun-6 23:59:00', true],
  ['3', false, '2024-Jun-6 23:59:00', false],
  ['3', true, '', true],
  ['0', true, '', false],
])('banner mode %s, fresh login %s, last one %s: shown %s', async (mode, fresh, last, isShown) => {
  vi.useFakeTimers({ now: new Date(2024, 5, 7, 10) })
  g.dConfigMaster.Add('APP_ADVERTISEMENT_BANNER_FLAG', mode)
  Object.assign(g.User, { freshLoggedInUser: fresh, lastLoginTime: last })
  expect(await CommonMethods.openAdvertisement([{}])).toBe(isShown)
  expect(await CommonMethods.openAdvertisement([])).toBe(false)
})

test('a client gets the push topics that are compulsory or chosen, whatever others lack', async () => {
  const topic = (nTopicNo: number, sTopicName: string, bSystemDefined: number, bIsCompalsory: number) => ({
    nTopicNo,
    sTopicName,
    bSystemDefined,
    bIsCompalsory,
    bIsDisplay: '1',
  })
  const result = [
    null,
    { ...topic(5, '', 0, 1), sTopicName: null },
    topic(1, 'all', 1, 1),
    topic(2, 'Registered', 1, 1),
    topic(3, 'ipo', 0, 0),
    topic(4, 'tips', 0, 0),
  ]
  const publish = vi.spyOn(g.pubsub, 'publish')
  const preference = { preferencedoc: [{ FCMTopicList: ['4'] }] }
  await CommonMethods.subscribePushTopic(answering({ status: true, result }), true, null, preference)
  expect(publish.mock.calls).toMatchObject([
    ['TOPIC:CHANGED', { Sub: [{ TopicNo: 2 }, { TopicNo: 4 }], Unsub: [{ TopicNo: 3 }] }],
  ])
})

test('the broker can read what is encrypted with its public key, which takes 86 bytes', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 1024 })
  const { n = '', e = '' } = publicKey.export({ format: 'jwk' })
  const [modulus, exponent] = [n, e].map((part) => Buffer.from(part, 'base64url').toString('base64'))
  build.rsaPublicKey = `<RSAKeyValue><Modulus>${modulus}</Modulus><Exponent>${exponent}</Exponent></RSAKeyValue>`
  const cipher = Buffer.from(await CommonMethods.EncryptString('₹ 500'), 'base64')
  const key = { key: privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha1' }
  expect(privateDecrypt(key, cipher).toString()).toBe('₹ 500')
  expect(await CommonMethods.EncryptString('x'.repeat(87))).toBe('')
})
