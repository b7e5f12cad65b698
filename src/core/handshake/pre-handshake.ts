import { watch } from 'vue'
import { clsConstants } from '@/core/constants'
import { clsCryptoHelper } from '@/core/crypto'
import { HttpService, isHttpFailure, renewKeyWith } from '@/core/http'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

/** The gateway's public key and its version, kept from the first start on. */
interface KeyInfo {
  metaData: string
  version: string | number
}

const storedUnder = 'QUINDLEINIT'
const path = (call: string) => `${clsConstants.AUTHENTICATION}${g.LocalComId}v1/${call}`

/**
 * Agrees with the gateway on the key of all later payloads. Resolves with "true", rejects with "false"; the app then
 * keeps the key that it has, or goes on in the clear. Test builds do without.
 */
export async function PreHandShake(): Promise<'true'> {
  if (g.ENVMODE === 'UAT') return 'true'
  try {
    await agree()
    return 'true'
  } catch (error) {
    console.error('Error PreHandShake : ', error)
    logWhenEnabled(error)
    throw 'false'
  }
}

renewKeyWith(PreHandShake)

let cancelWaitingRecord = () => {}

/** The first handshake runs before the configuration has switched the log on. The latest failure waits for that. */
function logWhenEnabled(error: unknown) {
  const log = () => logError('AppComponent', 'PreHandShake', error)
  cancelWaitingRecord()
  if (g.writeLogs) log()
  else cancelWaitingRecord = watch(() => !!g.writeLogs, log, { once: true })
}

async function agree() {
  const stored = await LocalStorageService.getItem(storedUnder)
  if (isKeyInfo(stored)) {
    try {
      return await shakeHands(stored)
    } catch (error) {
      // Without a connection nothing is known. Any other failure may mean that the gateway has a new key.
      if (isHttpFailure(error) && error.status === 0) throw error
      await LocalStorageService.remove(storedUnder)
    }
  }
  await shakeHands(await askForKey())
}

async function askForKey() {
  const reply = await HttpService.postJson<{ data?: unknown }>(g.VirtualDirectory, path('info'), {})
  if (!isKeyInfo(reply?.data)) throw new Error('The gateway gave no key.')
  await LocalStorageService.setItem(storedUnder, reply.data)
  return reply.data
}

const isKeyInfo = (value: unknown): value is KeyInfo =>
  typeof value === 'object' && value !== null && 'metaData' in value && typeof value.metaData === 'string'

async function shakeHands({ metaData, version }: KeyInfo) {
  const message = await clsCryptoHelper.clientEncryptionHelper(metaData)
  if (!message) throw new Error('The key of the gateway can not be used.')
  // Another try may begin, with a key of its own, before this one has its response.
  const ownKey = g.DQuindleKey
  const body = { message, version }
  const reply = await HttpService.postJson<{ data?: string }>(g.VirtualDirectory, path('handshake'), body)
  const plain = await clsCryptoHelper.decryptWithAEScbc(ownKey, reply?.data ?? '')
  const agreed = JSON.parse(plain ?? '') as { serverKey?: string; 'x-bts-enc'?: string }
  if (!agreed.serverKey) throw new Error('The response to the handshake holds no key.')
  g.encKeyServer = agreed.serverKey
  g.xbts = agreed['x-bts-enc'] ?? ''
}
