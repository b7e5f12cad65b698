import type { IncomingMessage, ServerResponse } from 'node:http'

/** Something that goes wrong with every call whose address, as it is sent, contains a text. */
export interface Fault {
  call: string
  method?: string
  /** Milliseconds before anything happens. */
  delay?: number
  /** An HTTP status with `body`; 0 breaks the connection; without one the call goes on as usual. */
  status?: number
  body?: unknown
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

/** Lets a request through unless somebody asked for trouble. */
export async function underFaults(
  request: IncomingMessage,
  response: ServerResponse,
  proceed: () => Promise<unknown>,
): Promise<void> {
  const fault = take(request)
  if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
  if (fault?.status === undefined) await proceed()
  else if (fault.status === 0) response.destroy()
  else {
    request.resume()
    response.writeHead(fault.status, { 'content-type': 'application/json' })
    response.end(JSON.stringify(fault.body ?? { status: 'error', message: 'This call was told to fail' }))
  }
}
