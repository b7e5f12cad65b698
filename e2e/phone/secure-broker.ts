import { generateKeyPairSync } from 'node:crypto'
import http from 'node:http'
import https from 'node:https'
import net, { type AddressInfo } from 'node:net'
import forge from 'node-forge'

/** A release build accepts only secure connections. The key lives as long as the process. */
function ownCertificate() {
  const { privateKey } = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs1', format: 'pem' },
  })
  const key = forge.pki.privateKeyFromPem(privateKey)
  const certificate = forge.pki.createCertificate()
  certificate.publicKey = forge.pki.setRsaPublicKey(key.n, key.e)
  certificate.serialNumber = '01'
  certificate.validity.notBefore = new Date(Date.now() - 86_400_000)
  certificate.validity.notAfter = new Date(Date.now() + 86_400_000)
  const name = [{ name: 'commonName', value: 'broker.example' }]
  certificate.setSubject(name)
  certificate.setIssuer(name)
  certificate.sign(key, forge.md.sha256.create())
  return { key: privateKey, cert: forge.pki.certificateToPem(certificate) }
}

/** The app's page has another origin than its server, as on a phone. */
const allowed = ({ headers }: http.IncomingMessage) => ({
  'access-control-allow-origin': headers.origin ?? '*',
  'access-control-allow-headers': headers['access-control-request-headers'] ?? '*',
  'access-control-allow-methods': '*',
})

/**
 * Puts a port before the practice broker that takes secure and plain connections, since the broker names its own
 * addresses with http. Returns the port.
 */
export async function secureBroker(broker: string) {
  const port = Number(new URL(broker).port)

  function pass(request: http.IncomingMessage, response: http.ServerResponse) {
    if (request.method === 'OPTIONS') return response.writeHead(204, allowed(request)).end()
    const { method, url: path, headers } = request
    const asked = http.request({ host: '127.0.0.1', port, method, path, headers }, (answer) => {
      response.writeHead(answer.statusCode ?? 502, { ...answer.headers, ...allowed(request) })
      answer.pipe(response)
    })
    asked.on('error', () => response.destroy())
    request.pipe(asked)
  }

  function passSocket(request: http.IncomingMessage, socket: net.Socket, head: Buffer) {
    const names = request.rawHeaders.map((text, i) => (i % 2 ? `${text}\r\n` : `${text}: `)).join('')
    const onward = net.connect(port, '127.0.0.1', () => {
      onward.write(`${request.method} ${request.url} HTTP/1.1\r\n${names}\r\n`)
      onward.write(head)
      socket.pipe(onward).pipe(socket)
    })
    onward.on('error', () => socket.destroy())
    socket.on('error', () => onward.destroy())
  }

  const secure = https.createServer(ownCertificate(), pass).on('upgrade', passSocket)
  const plain = http.createServer(pass).on('upgrade', passSocket)
  const door = net.createServer((socket) => {
    socket.on('error', () => {})
    socket.once('data', (first) => {
      socket.pause()
      // A secure connection begins with this byte.
      ;(first[0] === 0x16 ? secure : plain).emit('connection', socket)
      socket.unshift(first)
      process.nextTick(() => socket.resume())
    })
  })
  await new Promise<void>((resolve) => door.listen(0, '127.0.0.1', resolve))
  door.unref()
  return (door.address() as AddressInfo).port
}
