import { fork } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { clock, DAY } from '../clock'
import { segmentList } from '../market/segments'
import { masterTable } from './tables'

const folder = fileURLToPath(new URL('../../.practice/master/', import.meta.url))
const market = fileURLToPath(new URL('../market/', import.meta.url))
const builder = fileURLToPath(new URL('./build-master.ts', import.meta.url))

interface Build {
  version: string
  file: Promise<string>
}

let current: (Build & { day: string }) | undefined
/** Sets a build apart that was asked for although nothing had changed. */
let again = ''

/** Tells two masters of one day apart: it changes with the sources that the rows are made from. */
function fingerprint(): string {
  const hash = createHash('sha1').update(masterTable.create).update(JSON.stringify(segmentList))
  const sources = readdirSync(market).filter((name) => /^[^.]+\.ts$/.test(name))
  for (const name of sources.sort()) hash.update(readFileSync(join(market, name)))
  return hash.digest('hex').slice(0, 6)
}

/** Writes the database in another process, so that this one goes on answering meanwhile. */
function write(file: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const child = fork(builder, [file, String(clock.now())], {
      execArgv: ['--import', import.meta.resolve('tsx')],
      stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
    })
    child.on('error', reject)
    child.on('exit', (code) => {
      if (code === 0) resolve(file)
      else reject(new Error(`The scrip master could not be built (exit code ${code})`))
    })
  })
}

/** Other brokers may still hand out theirs, so only what is older than a day goes. */
function tidy(): void {
  for (const name of readdirSync(folder)) {
    const path = join(folder, name)
    if (Date.now() - (statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0) > DAY)
      rmSync(path, { force: true })
  }
}

function begin(version: string): Promise<string> {
  const file = join(folder, `${version}.zip`)
  if (existsSync(file)) return Promise.resolve(file)
  mkdirSync(folder, { recursive: true })
  tidy()
  return write(file)
}

/** The day's build: kept on disk, begun when it is first asked for. */
function today(): Build {
  const day = clock.today()
  if (current?.day === day) return current
  const version = `${day.replaceAll('-', '')}-${fingerprint()}${again}`
  const build = { day, version, file: begin(version) }
  build.file.catch((error: unknown) => {
    console.warn(error)
    // The next one who asks sets off a new try.
    if (current === build) current = undefined
  })
  return (current = build)
}

export const scripMaster = {
  /** What the descriptor announces; phones download the master when it differs from theirs. */
  get version(): string {
    return today().version
  },

  zip: async (): Promise<Buffer> => readFile(await today().file),

  /** Announces a new build of the same instruments. */
  rebuild(): string {
    again = `-${Date.now().toString(36)}`
    current = undefined
    return scripMaster.version
  },
}
