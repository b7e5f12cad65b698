// npm test: what has to hold before a change lands. Steps that don't need each other run side by side.
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { explain, finish, needChromium, needPackages, root, run, tool } from './setup.mjs'

const work = join(root, '.practice', 'test')
const seconds = (since) => `${((Date.now() - since) / 1000).toFixed(0)} s`

/** Runs one step and says how it ended; what it printed is shown only when it failed. */
async function step(name, file, args, env) {
  const since = Date.now()
  const { code, output } = await run(process.execPath, [tool(file), ...args], { env })
  process.stdout.write(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds(since)})\n`)
  if (code !== 0) process.stdout.write(`${explain(output) ?? output}\n`)
  return code === 0
}

async function test() {
  const since = Date.now()
  await needPackages()
  const chromium = await needChromium()
  rmSync(work, { recursive: true, force: true })
  mkdirSync(work, { recursive: true })
  const app = join(work, 'app')
  const [unitReport, roadReport] = [join(work, 'unit.json'), join(work, 'roads.json')]

  const roads = async () =>
    (await step('build', 'vite/bin/vite.js', [
      'build',
      '--bypass-lock',
      '--outDir',
      app,
      '--logLevel',
      'warn',
    ])) &&
    (await step('browser roads', '@playwright/test/cli.js', ['test'], {
      CHROMIUM: chromium,
      APP_DIR: app,
      PLAYWRIGHT_JSON_OUTPUT_NAME: roadReport,
    }))
  const results = await Promise.all([
    step('types', 'vue-tsc/bin/vue-tsc.js', ['--noEmit', '-p', 'tsconfig.json']),
    step('format', 'prettier/bin/prettier.cjs', ['--check', '--log-level', 'warn', '.']),
    step('lint', 'eslint/bin/eslint.js', ['.', '--max-warnings', '0']),
    step('unit tests', 'vitest/vitest.mjs', [
      'run',
      '--reporter=json',
      `--outputFile=${unitReport}`,
      '--reporter=default',
    ]),
    roads(),
  ])

  const unit = report(unitReport)
  const road = report(roadReport)?.stats
  const passed = (unit?.numPassedTests ?? 0) + (road?.expected ?? 0) + (road?.flaky ?? 0)
  const failed = (unit?.numFailedTests ?? 0) + (road?.unexpected ?? 0)
  const fine = results.every(Boolean)
  process.stdout.write(
    `\n${fine ? 'All is well' : 'Something failed'} after ${seconds(since)}.\n${passed} passed, ${failed} failed\n`,
  )
  process.exitCode = fine ? 0 : 1
}

function report(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}

test().catch(finish)
