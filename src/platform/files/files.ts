import { PlatformError } from '../error'
import { guarded, plugin } from '../plugin'
import { onPhone } from '../runtime'
import { fileStore } from './file-store'

/** `cache` may be emptied by the system, `data` stays until the app is removed. */
type Folder = 'cache' | 'data'

export interface Files {
  /** Writes or replaces a file. The answer is its address, as the share sheet takes it. */
  write(folder: Folder, name: string, bytes: Uint8Array<ArrayBuffer>): Promise<string>
  read(folder: Folder, name: string): Promise<Uint8Array<ArrayBuffer>>
  /** Removing a file that isn't there is no error. */
  remove(folder: Folder, name: string): Promise<void>
}

/** Names may hold what users and servers wrote; they must not lead to another folder. */
const safe = (name: string) => name.replace(/[/\\]/g, '_')

const load = () => import('@capacitor/filesystem')

const phoneFiles: Files = {
  write: (folder, name, bytes) =>
    plugin(load, async ({ Filesystem, Directory }) => {
      const directory = folder === 'cache' ? Directory.Cache : Directory.Data
      return (await Filesystem.writeFile({ path: safe(name), directory, data: toBase64(bytes) })).uri
    }),
  read: (folder, name) =>
    plugin(load, async ({ Filesystem, Directory }) => {
      const directory = folder === 'cache' ? Directory.Cache : Directory.Data
      const { data } = await Filesystem.readFile({ path: safe(name), directory })
      return typeof data === 'string' ? fromBase64(data) : new Uint8Array(await data.arrayBuffer())
    }),
  remove: (folder, name) =>
    plugin(load, async ({ Filesystem, Directory }) => {
      const directory = folder === 'cache' ? Directory.Cache : Directory.Data
      const { files } = await Filesystem.readdir({ path: '', directory })
      if (files.some((file) => file.name === safe(name)))
        await Filesystem.deleteFile({ path: safe(name), directory })
    }),
}

function toBase64(bytes: Uint8Array) {
  let text = ''
  // Too many arguments at once would overflow the stack.
  for (let at = 0; at < bytes.length; at += 0x8000)
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
  return btoa(text)
}
const fromBase64 = (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))

const types: Record<string, string> = {
  pdf: 'application/pdf',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
}

const store = fileStore('files')
const simulatedFiles: Files = {
  write: (folder, name, bytes) =>
    guarded(async () => {
      await store.write(`${folder}/${safe(name)}`, bytes)
      const type = types[name.split('.').at(-1) ?? ''] ?? 'application/octet-stream'
      return URL.createObjectURL(new File([bytes], safe(name), { type }))
    }),
  read: (folder, name) =>
    guarded(async () => {
      const bytes = await store.read(`${folder}/${safe(name)}`)
      if (!bytes) throw new PlatformError('missing', `There is no file ${name}`)
      return bytes
    }),
  remove: (folder, name) => guarded(() => store.remove(`${folder}/${safe(name)}`)),
}

export const files: Files = onPhone ? phoneFiles : simulatedFiles
