import type { IncomingMessage, ServerResponse } from 'node:http'
import { encrypt, keyOfHeader } from '../gateway/payloads'

/** Something that goes wrong with every call whose address, as it is sent, contains a text. */
export interface Fault {
  call: string
  method?: string
  /** Milliseconds before anything happens. */
  delay?: number
  /** An HTTP status with `body`; 0 breaks the connection; without one the call goes on as usual. */
  status?: number
  body?: unknown
  /** Encrypts `body` under the caller's key, as the gateway does with its own replies. */
  encrypted?: boolean
  /** The call is carried out, but its reply never arrives: the connection breaks, or `status` is sent in its place. */
  loseReply?: boolean
  /** How often; without a number until the next reset. */
  times?: number
}

let faults: Fault[] = []

export const addFault = (fault: Fault): void => void faults.push(fault)
export const clearFaults = (): void => void (faults = [])

function take({ method, url = '' }: IncomingMessage): Fault | undefined {
  if (url.startsWith('/control/')) return undefined
  const fault = faults.find((one) => url.includes(one.call) && (!one.method || one.method === method))
  if (fault?.times !== undefined && --fault.times < 1) faults = faults.filter((one) => one !== fault)
  return fault
}

/** Handles a request with `proceed`, unless a fault applies. `proceed` sends no reply when it is given no response. */
export async function underFaults(
  request: IncomingMessage,
  response: ServerResponse,
  proceed: (response?: ServerResponse) => Promise<unknown>,
): Promise<void> {
  const fault = take(request)
  if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
  if (fault?.loseReply) await proceed()

  if (fault?.status) sendInstead(request, response, fault.status, fault)
  else if (fault?.loseReply || fault?.status === 0) breakOff(request, response)
  else await proceed(response)
}

function sendInstead(request: IncomingMessage, response: ServerResponse, status: number, fault: Fault) {
  const text = JSON.stringify(fault.body ?? { status: 'error', message: 'This call was told to fail' })
  const header = fault.encrypted && request.headers['x-bts-enc']
  request.resume()
  response.writeHead(status, { 'content-type': 'application/json' })
  response.end(header ? JSON.stringify({ payload: encrypt(keyOfHeader(String(header)), text) }) : text)
}

/**
 * Breaks the connection after the reply's first byte. Without any byte a browser takes a reused connection for a stale
 * one and repeats the request by itself, which would hide the fault or do the work twice.
 */
function breakOff(request: IncomingMessage, response: ServerResponse) {
  request.resume()
  response.writeHead(200, { 'content-type': 'application/json', 'content-length': '1000' })
  response.write('{', () => response.destroy())
}
