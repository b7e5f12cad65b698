import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { builtApp } from './built-app'

const folder = mkdtempSync(join(tmpdir(), 'built-app-'))
const dist = join(folder, 'dist')
mkdirSync(join(dist, 'assets'), { recursive: true })
writeFileSync(join(dist, 'index.html'), '<start page>')
writeFileSync(join(dist, 'assets', 'main-abc123.js'), 'run()')
writeFileSync(join(folder, 'secret'), 'secret')
writeFileSync(join(folder, 'secret.json'), 'secret')
afterAll(() => rmSync(folder, { recursive: true }))

const serve = builtApp(dist)
const get = (file: string, headers = {}) => {
  const { status = 200, bytes, headers: sent } = serve({ params: { file }, headers })
  return {
    status,
    text: bytes && Buffer.from(bytes).toString(),
    caching: sent?.['cache-control'],
    etag: sent?.etag,
  }
}

test('screens get the start page, files themselves, and nothing outside of the folder is served', () => {
  expect(get('assets/main-abc123.js')).toMatchObject({
    text: 'run()',
    caching: expect.stringContaining('immutable') as string,
  })
  expect(get('assets/main-gone.js').status).toBe(404)
  for (const address of ['', 'watchlist', 'order/12', '../secret'])
    expect(get(address)).toMatchObject({ text: '<start page>', caching: 'no-cache' })
  expect(get('../secret.json').status).toBe(404)
  expect(get('', { 'if-none-match': get('').etag })).toMatchObject({ status: 304, text: undefined })
})
