import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const marker = 'icon:'
const imports = /import\s*\{([^}]*)\}\s*from\s*["']ionicons\/icons["'];?/g

/**
 * The icons come as one big module. Left whole, every icon that any screen uses would load with the first one; so
 * each becomes a module of its own and goes with the screens that show it.
 */
export function singleIcons(): Plugin {
  const file = new URL('../node_modules/ionicons/icons/index.mjs', import.meta.url)
  let icons: Map<string, string> | undefined
  const svgOf = (name: string) => {
    icons ??= new Map(
      [...readFileSync(file, 'utf8').matchAll(/^export const (\w+) = (".*")$/gm)].map(
        ([, icon = '', text = '']) => [icon, text],
      ),
    )
    return icons.get(name)
  }
  return {
    name: 'single-icons',
    apply: 'build',
    transform(code) {
      if (!code.includes('ionicons/icons')) return
      return code.replace(imports, (_, names: string) =>
        names
          .split(',')
          .map((name) => name.trim())
          .filter(Boolean)
          .map((name) => name.split(/\s+as\s+/))
          .map(([icon, local = icon]) => `import ${local} from '${marker}${icon}';`)
          .join(''),
      )
    },
    resolveId: (id) => (id.startsWith(marker) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(`\0${marker}`)) return
      const name = id.slice(marker.length + 1)
      const text = svgOf(name)
      if (!text) this.error(`There is no icon called "${name}".`)
      return `export default ${text}`
    },
  }
}
