// Installs what a fresh clone lacks: the packages and, for the end-to-end tests, a Chromium.
// Runs before anything is installed, so it uses only Node's own modules.
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { setPriority } from 'node:os'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** An error that the developer can act on: its message is printed without a stack trace. */
export class SetupError extends Error {}

/** Returns advice when a tool's output shows a problem of the machine. */
export function explain(output) {
  if (/\bENOSPC\b|no space left on device/i.test(output))
    return 'The disk is full. Free some space and start again.'
  if (/\b(EACCES|EPERM|EROFS)\b/.test(output))
    return 'This folder cannot be written to. Check its owner and start again.'
  return undefined
}

const explainInstall = (output) =>
  /\b(ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ETIMEDOUT|ERR_SOCKET_TIMEOUT|network)\b/.test(output)
    ? 'The package registry cannot be reached. Check the network (or npm’s registry setting) and start again.'
    : (explain(output) ?? `The packages could not be installed:\n${output}`)

export function needNode() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 20))
    throw new SetupError(`Zolt needs Node.js 20.20 or newer; this is ${process.versions.node}.`)
}

export async function needPackages() {
  needNode()
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  const stamp = join(root, 'node_modules', '.installed')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return
  process.stdout.write('Installing the packages …\n')
  const { code, output } = await run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])
  if (code !== 0) throw new SetupError(explainInstall(output))
  try {
    writeFileSync(stamp, wanted)
  } catch (error) {
    throw new SetupError(explain(String(error)) ?? String(error))
  }
}

/** The Chromium that the end-to-end tests use: named by CHROMIUM, found on the PATH, or installed (root on Debian). */
export async function needChromium() {
  const found = findChromium()
  if (found) return found
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    process.stdout.write('Installing Chromium …\n')
    await run('apt-get', ['update', '-qq'])
    // Older releases of Debian have no headless shell.
    for (const name of ['chromium-headless-shell', 'chromium']) {
      await run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', name])
      const installed = findChromium()
      if (installed) return installed
    }
  }
  throw new SetupError(
    'The end-to-end tests need Chromium. Install it (Debian: apt-get install chromium-headless-shell) or name it: CHROMIUM=/path/to/chromium npm test',
  )
}

/** In order of preference: the headless shell needs much less processor time than the full browser. */
const browsers = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const files = browsers.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [process.env.CHROMIUM, ...files].find((file) => file && canRun(file))
}

function canRun(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/**
 * Runs a command and resolves with its exit code and output. With `show` the output is also printed as it comes.
 * A command in the `background` gets a low priority, so it yields the processors to the others.
 */
export function run(command, args, { env = {}, show = false, background = false } = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd: root,
      env: { ...process.env, ...env },
      shell: process.platform === 'win32',
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    if (background && child.pid) setPriority(child.pid, 10)
    let output = ''
    for (const stream of [child.stdout, child.stderr])
      stream.on('data', (data) => {
        output += data
        if (show) process.stdout.write(data)
      })
    child.on('error', (error) => resolve({ code: 127, output: output + error.message }))
    child.on('close', (code) => resolve({ code: code ?? 1, output }))
  })
}

/** The path of a package's script, to be run with this Node. */
export const tool = (file) => join(root, 'node_modules', file)

/** Builds the app into a folder. A dev server may be running in this tree meanwhile. */
export const build = (folder, options = [], env = {}) =>
  run(
    process.execPath,
    [
      tool('vite/bin/vite.js'),
      'build',
      '--bypass-lock',
      '--outDir',
      folder,
      '--logLevel',
      'warn',
      ...options,
    ],
    { env },
  )

/** For a release build that is only tested. `e2e/phone` leads its server's address to a practice broker. */
export const releaseSettings = {
  VITE_ZOLT_SERVER: 'https://broker.example/gateway',
  VITE_ZOLT_API_KEY: 'any',
  VITE_ZOLT_SSL_PINNING: 'false',
  VITE_ZOLT_SDK: 'false',
}

export async function needBuilt(folder, ...options) {
  process.stdout.write('Building the app …\n')
  const { code, output } = await build(folder, options)
  if (code !== 0) throw new SetupError(explain(output) ?? `The app could not be built:\n${output}`)
}

export function finish(error) {
  process.stderr.write(`\n${error instanceof SetupError ? error.message : (error?.stack ?? error)}\n`)
  process.exitCode = 1
}
