// npm test: what has to hold before a change lands. Steps that don't need each other run side by side.
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { build, explain, finish, needChromium, needPackages, root, run, tool } from './setup.mjs'

const work = join(root, '.practice', 'test')
const seconds = (since) => `${((Date.now() - since) / 1000).toFixed(0)} s`
const node = (file, args, env) => run(process.execPath, [tool(file), ...args], { env })

/** Says how a step has ended; what it printed is shown only when it failed. */
async function step(name, running) {
  const since = Date.now()
  const { code, output } = await running
  process.stdout.write(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds(since)})\n`)
  if (code !== 0) process.stdout.write(`${output}\n${explain(output) ?? ''}\n`)
  return code === 0
}

async function test() {
  const since = Date.now()
  await needPackages()
  const chromium = await needChromium()
  rmSync(work, { recursive: true, force: true })
  mkdirSync(work, { recursive: true })
  const app = join(work, 'app')
  const [unitReport, e2eReport] = [join(work, 'unit.json'), join(work, 'e2e.json')]

  const checks = [
    step('types', node('vue-tsc/bin/vue-tsc.js', ['--noEmit', '-p', 'tsconfig.json'])),
    step('format', node('prettier/bin/prettier.cjs', ['--check', '--log-level', 'warn', '.'])),
    step('lint', node('eslint/bin/eslint.js', ['.', '--max-warnings', '0'])),
  ]
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile=${unitReport}`]
  const [built, unitsHold] = await Promise.all([
    step('build', build(app)),
    step('unit tests', node('vitest/vitest.mjs', ['run', ...reporters])),
  ])
  // Unit tests and roads each take all processors; together they would only make each other miss their time.
  const settings = { CHROMIUM: chromium, APP_DIR: app, PLAYWRIGHT_JSON_OUTPUT_NAME: e2eReport }
  const e2eHold =
    built && (await step('end-to-end tests', node('@playwright/test/cli.js', ['test'], settings)))
  const fine = [...(await Promise.all(checks)), unitsHold, e2eHold].every(Boolean)

  const [units, roads] = [report(unitReport), report(e2eReport)]
  for (const title of shaky(roads ?? {})) process.stdout.write(`Passed only the second time: ${title}\n`)
  const { expected = 0, flaky = 0, unexpected = 0 } = roads?.stats ?? {}
  const passed = (units?.numPassedTests ?? 0) + expected + flaky
  const failed = (units?.numFailedTests ?? 0) + unexpected
  process.stdout.write(
    `\n${fine ? 'All is well' : 'Something failed'} after ${seconds(since)}.\n${passed} passed, ${failed} failed\n`,
  )
  process.exitCode = fine ? 0 : 1
}

const shaky = ({ specs = [], suites = [] }) => [
  ...specs.filter(({ tests }) => tests.some(({ status }) => status === 'flaky')).map(({ title }) => title),
  ...suites.flatMap(shaky),
]

function report(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}

test().catch(finish)
