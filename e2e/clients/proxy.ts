import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import { afterAll } from 'vitest'

/** A TCP proxy between the app and the broker that records the traffic and can cut the connection. */
export async function startProxy(port: number) {
  const ends = new Set<Socket>()
  let isCut = false
  const proxy = {
    address: '',
    /** The bytes of both directions. */
    traffic: '',
    cut() {
      isCut = true
      ends.forEach((end) => end.destroy())
    },
    restore: () => void (isCut = false),
  }

  const listener = createServer((phone) => {
    if (isCut) return phone.destroy()
    const server = connect(port, '127.0.0.1')
    for (const [end, other] of [
      [phone, server],
      [server, phone],
    ] as const) {
      ends.add(end)
      end.on('data', (bytes) => (proxy.traffic += bytes.toString('latin1')))
      end.on('error', () => other.destroy())
      end.on('close', () => ends.delete(end) && other.destroy())
      end.pipe(other)
    }
  })
  await new Promise<void>((resolve) => listener.listen(0, '127.0.0.1', resolve))
  proxy.address = `http://127.0.0.1:${(listener.address() as AddressInfo).port}`
  afterAll(() => {
    proxy.cut()
    listener.close()
  })
  return proxy
}
