import './fixed-day'
import { afterAll, vi } from 'vitest'
import { WebSocket } from 'ws'
import { d, g } from '@/core/state'
import { AppInitService } from '@/core/sync'
import { RestApiService } from '@/services/authentication'
import { applyConfiguration } from '@/shell/initialize/configuration'
import { tokenLogin } from '@/shell/second-factor/registration'
import { AuthenticationService } from '@/shell/session'
import { startBroker } from '../../sandbox/main'

// The app without its screens, with a practice broker of its own behind it: one for each test file that imports this.

const broker = await startBroker(0)
afterAll(broker.stop)

export const { port } = broker
const address = `http://127.0.0.1:${port}`

/** Calls a control address: `cause('expire', { userId: 'ZOLT01' })`; `sandbox/README.md` lists them. */
export async function cause(what: string, fields: object = {}): Promise<void> {
  const headers = { 'content-type': 'application/json' }
  const reply = await fetch(`${address}/control/${what}`, {
    method: 'POST',
    headers,
    body: JSON.stringify(fields),
  })
  if (!reply.ok) throw new Error(`The practice broker rejected "${what}": ${await reply.text()}`)
}

// This Node has no web sockets of its own.
vi.stubGlobal('WebSocket', WebSocket)

/** Sets the server addresses, which are otherwise fixed by the build. */
export function useServer(server: string) {
  const VirtualDirectory = `${server}/gateway/`
  Object.assign(g, {
    URL: `${server}/gateway`,
    PORT: '/',
    VirtualDirectory,
    URL_CDSSERVER: `${VirtualDirectory}cds/`,
  })
}
useServer(address)
d.DeviceUDID = 'phone-1'

/** Loads the broker's configuration, as the first start of the app does. */
export async function configure() {
  await AppInitService.initializeApp()
  applyConfiguration()
}

/** Logs in with password and OTP through the app's own login code. */
export async function logIn(user_id = 'ZOLT01') {
  g.User.userId = user_id
  const password = { password: 'Practice@1', second_auth: '', UDID: d.DeviceUDID }
  await AuthenticationService.login({
    user_id,
    login_type: 'PASSWORD',
    ...password,
    second_auth_type: 'REGISTER',
  })
  await RestApiService.getOtpResponse({})
  await AuthenticationService.login(tokenLogin('OTP', '123456'))
}
