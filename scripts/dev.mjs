// npm run dev: the dev server, with the practice broker behind it. Both reload when their sources change.
import { spawn } from 'node:child_process'
import { finish, needPackages, root, tool } from './setup.mjs'

async function dev() {
  await needPackages()
  const brokerPort = process.env.BROKER_PORT ?? '8101'
  const tsx = tool('tsx/dist/cli.mjs')
  const children = [
    spawnHere([tsx, 'watch', '--clear-screen=false', 'sandbox/main.ts'], { PORT: brokerPort }),
    spawnHere([tool('vite/bin/vite.js'), '--bypass-lock'], { BROKER_PORT: brokerPort }),
  ]
  const stop = () => children.forEach((child) => child.kill())
  process.on('SIGINT', stop)
  process.on('SIGTERM', stop)
  children.forEach((child) => child.on('exit', stop))
}

const spawnHere = (args, env) =>
  spawn(process.execPath, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: ['ignore', 'inherit', 'inherit'],
  })

dev().catch(finish)
