import { spawn } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import type { Account } from '../../sandbox/control/trading.routes'
import type { Instrument } from '../../sandbox/market/instrument'

export interface Broker {
  url: string
  /** Calls a control address: `broker.cause('expire', { userId: 'ZOLT01' })`. `sandbox/README.md` lists them. */
  cause<Data = void>(what: string, fields?: object): Promise<Data>
  /** The broker's own view of an account: orders, positions, holdings, funds. */
  account: (userId?: string) => Promise<Account>
}

/** The browser tests play on it, because prices, limits and the contracts on offer follow the date. */
export const fixedDay = process.env.DAY ?? '2025-06-24 10:00'

/** Holds the price of a symbol's scrip. Returns its token. */
export async function holdPrice(broker: Broker, symbol: string, price: number, exchange = 'NSE_EQ') {
  const { nToken: token } = await broker.cause<Instrument>('scrip', { exchange, symbol })
  await broker.cause('price', { exchange, token, price })
  return token
}

/** Starts a practice broker on a free port. With `{ APP_DIR }` it serves another folder than the built app. */
export async function startBroker(env: Record<string, string> = {}): Promise<Broker & { stop(): void }> {
  const child = spawn(process.execPath, ['--import', 'tsx', 'sandbox/main.ts'], {
    cwd: fileURLToPath(new URL('../..', import.meta.url)),
    env: { ...process.env, ...env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const url = await new Promise<string>((resolve, reject) => {
    child.stdout.on('data', (data: Buffer) => {
      const [address] = /http:\/\/127\.0\.0\.1:\d+/.exec(String(data)) ?? []
      if (address) resolve(address)
    })
    child.on('exit', () => reject(new Error('The practice broker could not start.')))
  })
  return {
    url,
    async cause<Data>(what: string, fields = {}) {
      const body = JSON.stringify(fields)
      const headers = { 'content-type': 'application/json' }
      const reply = await fetch(`${url}/control/${what}`, { method: 'POST', headers, body })
      if (!reply.ok) throw new Error(`The practice broker rejected "${what}": ${await reply.text()}`)
      return ((await reply.json()) as { data: Data }).data
    },
    async account(userId = 'ZOLT01') {
      return (await fetch(`${url}/control/account?userId=${userId}`)).json() as Promise<Account>
    },
    stop: () => child.kill(),
  }
}
