// The ESLint rule that keeps the folders of src/ apart. docs/architecture.md explains the layers.
import { basename, dirname, join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))

/** The folders of screens, lowest first. */
const tower = [
  ...['scrips', 'shell', 'depository', 'credentials', 'settings', 'orderentry', 'ordercart', 'orderactions'],
  ...['mutualfunds', 'watchlist', 'screeners', 'scripmaster', 'alerts', 'funds', 'notifications'],
  ...[
    'derivatives',
    'ipo',
    'indices',
    'positions',
    'orderbook',
    'multileg',
    'markets',
    'portfolio',
    'scripinfo',
  ],
]
/** A folder may import those before it and those in its own group. */
const layers = [
  ...[['platform'], ['ui'], ['core', 'market'], ['services'], ['feed', 'exchange'], ['account']],
  ...tower.map((name) => [name]),
]
const layerOf = (folder) => layers.findIndex((names) => names.includes(folder))
const hasScreens = (folder) => tower.includes(folder)

const fromRoot = (path) => relative(root, path).replaceAll(sep, '/')
/** "watchlist" for src/watchlist/…; undefined outside src/ and for main.ts and app.vue, which join all folders. */
const folderOf = (path) => /^src\/([^/.]+)(\/|$)/.exec(path)?.[1]
const isTest = (path) => /^e2e\/|\/testing\/|\.(test|spec)\.ts$/.test(path)
const isPublic = (path) => /^src\/[^/]+\/(public\/.+|.+\.routes(\.ts)?)$/.test(path)
/** Opens a screen, which loads only then. */
const isNavigation = (path) => /^src\/[^/]+\/(public\/open-[^/]+|.+\.routes(\.ts)?)$/.test(path)

/** Returns what is wrong with an import, or undefined. `file` is relative to the project's root. */
export function checkImport(file, specifier, isTypeOnly = false) {
  const isAlias = specifier.startsWith('@/')
  if (!isAlias && !/^[./]/.test(specifier)) return undefined
  // The bundler resolves "/src/…" from the project's root.
  const base = isAlias ? 'src' : specifier.startsWith('/') ? '' : dirname(file)
  const target = fromRoot(join(root, base, isAlias ? specifier.slice(2) : specifier))
  const isDouble = /\/testing(\/|$)/.test(target)
  if (isDouble && !isTest(file)) return 'Only tests may import from a testing/ folder.'

  const [own, other] = [folderOf(file), folderOf(target)]
  if (!own || !other || own === other) return undefined
  if (!isAlias) return `Import another folder as @/${other}/…`
  if (isDouble) return undefined
  if (layerOf(other) < 0) return `Add ${other}/ to the layers in scripts/import-borders.mjs.`
  const mayPoint = isTypeOnly || (hasScreens(own) && isNavigation(target))
  if (layerOf(other) > layerOf(own) && !mayPoint)
    return `${own}/ lies below ${other}/ and may import only its types${hasScreens(own) ? ' and what opens its screens' : ''}.`
  if (hasScreens(other) && !isPublic(target))
    return `Only ${other}/public/ and its *.routes.ts may be imported from outside ${other}/.`
  return undefined
}

/** The paths that an import's argument names. A template's variable parts become "*", as they do in the bundler. */
function specifiersOf(node) {
  if (node?.type === 'ArrayExpression') return node.elements.flatMap(specifiersOf)
  if (node?.type === 'TemplateLiteral') return [node.quasis.map(({ value }) => value.cooked).join('*')]
  return typeof node?.value === 'string' ? [node.value] : []
}

export const importBorders = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const file = fromRoot(context.filename)
    function checkSource(source, isTypeOnly) {
      for (const specifier of specifiersOf(source)) {
        const message = checkImport(file, specifier, isTypeOnly)
        if (message) context.report({ node: source, message })
      }
    }
    const check = (node) => checkSource(node.source, node.importKind === 'type' || node.exportKind === 'type')
    return {
      Program(node) {
        if (isPublic(file) && basename(file) === 'index.ts')
          context.report({ node, message: 'No index.ts in public/: it would load all files for one.' })
      },
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
      'CallExpression[callee.object.type="MetaProperty"][callee.property.name="glob"]': (node) =>
        checkSource(node.arguments[0], false),
    }
  },
}
