import { existsSync, readFileSync, statSync } from 'node:fs'
import { extname, join, normalize, sep } from 'node:path'
import type { Call, Reply } from './router'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
}

/** Names in here change with their content. */
const LASTING = `${sep}assets${sep}`

/**
 * Serves the built app from a folder. An address that is no file belongs to one of the app's screens and gets the start
 * page; one that looks like a file gets nothing, or a missing script would come as a page.
 */
export const builtApp =
  (folder: string) =>
  ({ params, headers }: Pick<Call, 'params' | 'headers'>): Reply => {
    const wanted = normalize(join(folder, params.file ?? ''))
    const inside = wanted.startsWith(folder + sep)
    const isFile = inside && existsSync(wanted) && statSync(wanted).isFile()
    if (!isFile && extname(params.file ?? '')) return { status: 404, text: 'Not found' }
    const file = isFile ? wanted : join(folder, 'index.html')
    if (!existsSync(file))
      return { status: 404, text: 'The app is not built. Run "npm run build" or "npm run dev".' }

    const { mtimeMs, size } = statSync(file)
    const etag = `"${Math.round(mtimeMs).toString(36)}-${size.toString(36)}"`
    const lasting = isFile && wanted.includes(LASTING)
    const caching = { etag, 'cache-control': lasting ? 'public, max-age=31536000, immutable' : 'no-cache' }
    if (headers['if-none-match'] === etag) return { status: 304, headers: caching }
    const type = types[extname(file)] ?? 'application/octet-stream'
    return { bytes: readFileSync(file), headers: { ...caching, 'content-type': type } }
  }
