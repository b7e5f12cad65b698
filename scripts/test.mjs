// npm test: everything that has to pass before a change lands. Independent steps run in parallel.
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join, relative } from 'node:path'
import {
  build,
  explain,
  finish,
  needChromium,
  needPackages,
  releaseSettings,
  root,
  run,
  tool,
} from './setup.mjs'

const work = join(root, '.practice', 'test')
const seconds = (since) => `${((Date.now() - since) / 1000).toFixed(0)} s`
const node = (file, args, env) => run(process.execPath, [tool(file), ...args], { env })

const failedSteps = []

/** Prints a step's result and returns whether it passed. Its output is shown only when it failed. */
async function step(name, running) {
  const since = Date.now()
  const { code, output } = await running
  process.stdout.write(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds(since)})\n`)
  if (code !== 0) {
    failedSteps.push(name)
    process.stdout.write(`${output}\n${explain(output) ?? ''}\n`)
  }
  return code === 0
}

async function test() {
  const since = Date.now()
  await needPackages()
  const chromium = await needChromium()
  rmSync(work, { recursive: true, force: true })
  mkdirSync(work, { recursive: true })
  const [app, release] = [join(work, 'app'), join(work, 'release')]
  const [unitReport, e2eReport] = [join(work, 'unit.json'), join(work, 'e2e.json')]
  const unhandledErrors = join(work, 'unhandled.json')

  // These have no time limits, so they run beside all other steps and take the processors that are left.
  const check = (name, ...args) => step(name, run(process.execPath, args, { background: true }))
  const checks = [
    check('types', tool('vue-tsc/bin/vue-tsc.js'), '--noEmit', '-p', 'tsconfig.json'),
    check('format', tool('prettier/bin/prettier.cjs'), '--check', '--log-level', 'warn', '.'),
    check('lint', tool('eslint/bin/eslint.js'), '.', '--max-warnings', '0'),
    check('import circles', 'scripts/circles.mjs'),
  ]
  const reporters = ['default', 'json', './scripts/unhandled-errors.mjs'].map((name) => `--reporter=${name}`)
  const unitOptions = ['run', ...reporters, `--outputFile=${unitReport}`]
  const [built] = await Promise.all([
    step('build', build(app)),
    step('release build', build(release, ['--mode', 'release'], releaseSettings)),
    step('unit tests', node('vitest/vitest.mjs', unitOptions, { UNHANDLED_ERRORS: unhandledErrors })),
    step('practice scrip master', node('tsx/dist/cli.mjs', ['scripts/practice-master.ts'])),
  ])
  // Unit and end-to-end tests each use all processors; run together they would make each other time out.
  const settings = {
    CHROMIUM: chromium,
    APP_DIR: app,
    RELEASE_DIR: release,
    PLAYWRIGHT_JSON_OUTPUT_NAME: e2eReport,
  }
  if (built) await step('end-to-end tests', node('@playwright/test/cli.js', ['test'], settings))
  await Promise.all(checks)
  const fine = failedSteps.length === 0

  const [units, e2e] = [report(unitReport), report(e2eReport)]
  for (const title of flakyTitles(e2e ?? {})) process.stdout.write(`Passed only the second time: ${title}\n`)
  // Neither belongs to a test that could be counted.
  for (const error of report(unhandledErrors) ?? []) process.stdout.write(`Unhandled: ${error}\n`)
  for (const { name, message } of (units?.testResults ?? []).filter(couldNotRun))
    process.stdout.write(`Could not run ${relative(root, name)}: ${message}\n`)
  const { expected = 0, flaky = 0, unexpected = 0 } = e2e?.stats ?? {}
  const passed = (units?.numPassedTests ?? 0) + expected + flaky
  const failed = (units?.numFailedTests ?? 0) + unexpected
  process.stdout.write(
    `\n${fine ? 'All is well' : `Failed: ${failedSteps.join(', ')}`} after ${seconds(since)}.\n${passed} passed, ${failed} failed\n`,
  )
  process.exitCode = fine ? 0 : 1
}

const couldNotRun = ({ status, assertionResults }) => status === 'failed' && assertionResults.length === 0

const flakyTitles = ({ specs = [], suites = [] }) => [
  ...specs.filter(({ tests }) => tests.some(({ status }) => status === 'flaky')).map(({ title }) => title),
  ...suites.flatMap(flakyTitles),
]

function report(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}

test().catch(finish)
