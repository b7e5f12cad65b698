import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { SqlValue, Statement } from '@/platform/database/sqlite'
import { PlatformError } from '@/platform/error'
import { files } from '@/platform/files/files'
import { http } from '@/platform/http'
import { getTableInfo, openTable } from '../tables'

// The other way to a scrip master, for servers without a ready database: a zipped file of rows for each exchange,
// written into the app's own database.

export const exchangearray = ['NSE_EQ']
/** Where the last zip was written. */
export let zipFilePath = ''

export const cdnurl = () => `${settings.contentServer}${g.SubLocalComId || g.LocalComId}${g.versionId}/`

/** What is left in the phone's storage after each step, for whoever has to find out where a load ended. */
async function step<T>(done: string | undefined, failed: string, work: () => Promise<T>): Promise<T> {
  try {
    const result = await work()
    if (done) await LocalStorageService.setItem(c.SCRIP_ONBOARD_STATUS_KEY, done)
    return result
  } catch (error) {
    await LocalStorageService.setItem(c.SCRIP_ONBOARD_KEY, c.SCRIP_ONBOARD_FAILED)
    await LocalStorageService.setItem(c.SCRIP_ONBOARD_STATUS_KEY, failed)
    throw error
  }
}

/** Starts the load of every exchange; none waits for another. */
export async function downloadFile() {
  await LocalStorageService.setItem(c.SCRIP_ONBOARD_KEY, c.SCRIP_ONBOARD_INPROGRESS)
  for (const exchange of exchangearray)
    void loadExchange(exchange).catch((error: unknown) => console.error(`Error: ${exchange} >`, error))
}

async function loadExchange(exchange: string) {
  const zip = await step(c.SCRIP_DOWNLOAD_SUCCESS, c.SCRIP_DOWNLOAD_FAILED, async () => {
    const { ok, status, body } = await http.request({
      url: `${cdnurl()}${exchange}.zip`,
      as: 'binary',
    })
    if (!ok) throw new PlatformError('failed', `${exchange}.zip could not be downloaded: status ${status}`)
    return body
  })
  zipFilePath = await step(c.SCRIP_WRITE_FILE_SUCCESSS, c.SCRIP_WRITE_FILE_FAILED, () =>
    files.write('data', `${exchange}.zip`, zip),
  )
  return unZipFile(exchange)
}

export async function unZipFile(exchange: string) {
  await step(c.SCRIP_UNZIP_SUCCESS, c.SCRIP_UNZIP_FAILED, async () => {
    const entries = await unzipped(await files.read('data', `${exchange}.zip`))
    const rows = entries[`${exchange}.json`]
    if (!rows) throw new PlatformError('unreadable', `${exchange}.zip holds no rows`)
    await files.write('data', `${exchange}.json`, new Uint8Array(rows))
  })
  return fileRead(exchange)
}

async function unzipped(zip: Uint8Array) {
  const { unzip } = await import('fflate')
  return new Promise<Record<string, Uint8Array>>((resolve, reject) =>
    unzip(zip, (error, entries) => (error ? reject(error) : resolve(entries))),
  )
}

/** A row is the list of values that the table's insert statement takes. */
type Row = SqlValue[]

/** True when there were rows. */
export async function fileRead(exchange: string) {
  const rows = await step(c.SCRIP_FILE_READ_SUCCESS, c.SCRIP_FILE_READ_FAILED, async () => {
    const bytes = await files.read('data', `${exchange}.json`)
    return JSON.parse(new TextDecoder().decode(bytes)) as Row[]
  })
  return rows.length > 0 && insertScripsData(rows, exchange)
}

export async function insertScripsData(rows: readonly Row[], exchange: string) {
  await step(undefined, c.SCRIP_INSERT_FAILED, () => {
    const { insert, delete: remove, batchsize } = getTableInfo('scripmaster')
    const size = Number(batchsize) || 1000
    const batches: Statement[] = [{ sql: String(remove) }]
    for (let at = 0; at < rows.length; at += size)
      batches.push({ sql: insert, rows: rows.slice(at, at + size) })
    return insertInBatches(batches)
  })
  return deleteFile(exchange)
}

/** All or none: the old rows go only when the new ones are there. */
export async function insertInBatches(batches: readonly Statement[]) {
  await (await openTable('scripmaster')).database.transaction(batches)
  return true
}

export async function deleteFile(exchange: string) {
  await step(c.SCRIP_FILE_DELETE_SUCCESS, c.SCRIP_FILE_DELETE_FAILED, async () => {
    await files.remove('data', `${exchange}.json`)
    await files.remove('data', `${exchange}.zip`)
  })
  return true
}
