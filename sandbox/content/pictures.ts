import { randomBytes } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const folder = fileURLToPath(new URL('../../.practice/pictures/', import.meta.url))

const signatures: readonly [type: string, extension: string, firstBytes: string][] = [
  ['image/png', 'png', '89504e47'],
  ['image/jpeg', 'jpg', 'ffd8ff'],
  ['image/webp', 'webp', '52494646'],
]

/** Pictures that clients upload; a name of its own for each, so that nobody's path reaches anything else. */
export const pictures = {
  /** Returns the path under the content server, or nothing when this is no picture. */
  keep(bytes: Uint8Array): string | undefined {
    const head = Buffer.from(bytes.subarray(0, 4)).toString('hex')
    const kind = signatures.find(([, , firstBytes]) => head.startsWith(firstBytes))
    if (!kind) return undefined
    const name = `${randomBytes(8).toString('hex')}.${kind[1]}`
    mkdirSync(folder, { recursive: true })
    writeFileSync(join(folder, name), bytes)
    return `pictures/${name}`
  },

  async find(name: string): Promise<{ type: string; bytes: Buffer } | undefined> {
    const extension = /^[0-9a-f]{16}\.(\w+)$/.exec(name)?.[1]
    const kind = signatures.find((one) => one[1] === extension)
    const bytes = kind && (await readFile(join(folder, name)).catch(() => undefined))
    return bytes && { type: kind[0], bytes }
  },
}
