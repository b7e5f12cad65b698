// The ESLint rule that keeps the folders of src/ apart. docs/architecture.md explains the layers.
import { basename, dirname, join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))

/** A folder may import those before it and those in its own group. Every other folder holds screens and comes last. */
const layers = [['platform'], ['ui'], ['core', 'market'], ['services'], ['feed', 'exchange']]
const layerOf = (folder) => {
  const layer = layers.findIndex((names) => names.includes(folder))
  return layer < 0 ? layers.length : layer
}

const fromRoot = (path) => relative(root, path).replaceAll(sep, '/')
/** "watchlist" for src/watchlist/…; undefined outside src/ and for main.ts and app.vue, which join all folders. */
const folderOf = (path) => /^src\/([^/.]+)(\/|$)/.exec(path)?.[1]
const isTest = (path) => /^e2e\/|\/testing\/|\.(test|spec)\.ts$/.test(path)
const isPublic = (path) => /^src\/[^/]+\/(public\/.+|.+\.routes(\.ts)?)$/.test(path)

/** Returns what is wrong with an import, or undefined. `file` is relative to the project's root. */
export function checkImport(file, specifier, isTypeOnly = false) {
  const isAlias = specifier.startsWith('@/')
  if (!isAlias && !specifier.startsWith('.')) return undefined
  const target = fromRoot(
    isAlias ? join(root, 'src', specifier.slice(2)) : join(root, dirname(file), specifier),
  )
  if (/\/testing(\/|$)/.test(target) && !isTest(file)) return 'Only tests may import from a testing/ folder.'

  const [own, other] = [folderOf(file), folderOf(target)]
  if (!own || !other || own === other) return undefined
  if (!isAlias) return `Import another folder as @/${other}/…`
  if (layerOf(other) > layerOf(own) && !isTypeOnly)
    return `${own}/ lies below ${other}/ and may import only its types.`
  if (layerOf(other) === layers.length && !isPublic(target))
    return `Only ${other}/public/ and its *.routes.ts may be imported from outside ${other}/.`
  return undefined
}

export const importBorders = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const file = fromRoot(context.filename)
    function check(node) {
      if (typeof node.source?.value !== 'string') return
      const isTypeOnly = node.importKind === 'type' || node.exportKind === 'type'
      const message = checkImport(file, node.source.value, isTypeOnly)
      if (message) context.report({ node: node.source, message })
    }
    return {
      Program(node) {
        if (isPublic(file) && basename(file) === 'index.ts')
          context.report({ node, message: 'No index.ts in public/: it would load all files for one.' })
      },
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    }
  },
}
