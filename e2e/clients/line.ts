import { createServer, connect, type AddressInfo, type Socket } from 'node:net'
import { afterAll } from 'vitest'

/** The line between a phone and its server: it can be cut, and anybody may listen. */
export async function layLine(port: number) {
  const ends = new Set<Socket>()
  let isCut = false
  const line = {
    address: '',
    /** Whatever has passed in both directions. */
    overheard: '',
    cut() {
      isCut = true
      ends.forEach((end) => end.destroy())
    },
    mend: () => void (isCut = false),
  }

  const exchange = createServer((phone) => {
    if (isCut) return phone.destroy()
    const server = connect(port, '127.0.0.1')
    for (const [end, other] of [
      [phone, server],
      [server, phone],
    ] as const) {
      ends.add(end)
      end.on('data', (bytes) => (line.overheard += bytes.toString('latin1')))
      end.on('error', () => other.destroy())
      end.on('close', () => ends.delete(end) && other.destroy())
      end.pipe(other)
    }
  })
  await new Promise<void>((resolve) => exchange.listen(0, '127.0.0.1', resolve))
  line.address = `http://127.0.0.1:${(exchange.address() as AddressInfo).port}`
  afterAll(() => {
    line.cut()
    exchange.close()
  })
  return line
}
