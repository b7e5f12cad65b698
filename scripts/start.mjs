// npm start: builds the app and serves it with the practice broker, on one port.
import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { finish, needBuilt, needPackages, root, SetupError, tool } from './setup.mjs'

const port = Number(process.env.PORT ?? 8100)

async function start() {
  await needFreePort()
  await needPackages()
  await needBuilt(join(root, 'dist'))
  const broker = spawn(process.execPath, [tool('tsx/dist/cli.mjs'), 'sandbox/main.ts'], {
    cwd: root,
    env: { ...process.env, PORT: String(port) },
    stdio: ['ignore', 'inherit', 'inherit'],
  })
  const stop = () => broker.kill()
  process.on('SIGINT', stop)
  process.on('SIGTERM', stop)
  broker.on('exit', (code) => {
    process.exitCode = code ?? 0
  })
  await untilReady(`http://127.0.0.1:${port}/control/ready`, broker)
  process.stdout.write(`
  Zolt is running at  http://localhost:${port}

  Practice client     ZOLT01
  Password            Practice@1
  M-PIN               1234
  OTP                 123456

  (ZOLT02, with the same password, starts empty. Ctrl+C ends it.)
`)
}

async function needFreePort() {
  if (!Number.isInteger(port) || port < 1 || port > 65535)
    throw new SetupError(`PORT=${process.env.PORT} is not a port number.`)
  await new Promise((resolve, reject) => {
    const probe = createServer()
    probe.once('error', (error) =>
      reject(
        new SetupError(
          error.code === 'EADDRINUSE'
            ? `Port ${port} is in use. Choose another: PORT=${port + 100} npm start`
            : `Port ${port} cannot be opened: ${error.message}`,
        ),
      ),
    )
    probe.listen(port, '127.0.0.1', () => probe.close(resolve))
  })
}

async function untilReady(address, broker) {
  const until = Date.now() + 120_000
  while (Date.now() < until) {
    if (broker.exitCode !== null)
      throw new SetupError('The practice broker could not start; the reason is printed above.')
    const reply = await fetch(address).catch(() => undefined)
    if (reply?.ok) return
    await new Promise((resolve) => setTimeout(resolve, 150))
  }
  broker.kill()
  throw new SetupError('The practice broker did not respond within two minutes.')
}

start().catch(finish)
