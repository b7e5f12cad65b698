// Fails when modules of the app load each other in a circle. The rule is in .dependency-cruiser.cjs.
import { createRequire } from 'node:module'
import ts from 'typescript'

const require = createRequire(import.meta.url)
const { forbidden, options } = require('../.dependency-cruiser.cjs')

// dependency-cruiser 16, the last version for Node 20, needs two corrections before it is loaded.
// circles.test.ts fails when either stops working.
const internal = (file) => require(`../node_modules/dependency-cruiser/src/${file}`)

// It does not accept TypeScript 6, and would then skip the .ts files and the "@/" alias without a warning.
internal('meta.cjs').supportedTranspilers.typescript = ts.version

// It parses the script of a .vue file as JavaScript, and would take `import type` for a real import.
const vue = internal('extract/transpile/vue-template-wrap.cjs')
const scriptOf = vue.transpile
const compilerOptions = { target: 'es2022', module: 'esnext', verbatimModuleSyntax: true }
vue.transpile = (source) => ts.transpileModule(scriptOf(source), { compilerOptions }).outputText

const { cruise } = await import('dependency-cruiser')
const { default: readTsConfig } = await import('dependency-cruiser/config-utl/extract-ts-config')

const { output } = await cruise(
  ['src'],
  { ...options, ruleSet: { forbidden, options }, validate: true },
  options.enhancedResolveOptions,
  { tsConfig: readTsConfig(options.tsConfig.fileName) },
)

for (const { from, to, cycle } of output.summary.violations) {
  if (cycle) console.error(`Import circle: ${[from, ...cycle.map(({ name }) => name)].join('\n  → ')}\n`)
  else console.error(`Unresolved import in ${from}: ${to}\n`)
}
console.log(`${output.summary.error} problems in ${output.summary.totalCruised} modules`)
process.exitCode = output.summary.error ? 1 : 0
