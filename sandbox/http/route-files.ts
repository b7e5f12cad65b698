import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Route } from './router'

/** Every `*.routes.ts` below a folder announces its routes by itself: it exports lists of them, and no other lists. */
export async function findRoutes(folder: string): Promise<Route[]> {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.routes.ts'))
    .sort()
  const modules = await Promise.all(
    files.map((name) => import(pathToFileURL(join(folder, name)).href) as Promise<Record<string, unknown>>),
  )
  return modules.flatMap((exported) => Object.values(exported).filter(Array.isArray).flat() as Route[])
}
