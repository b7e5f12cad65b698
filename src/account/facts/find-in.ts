import { settings } from '@/core/settings'

/** A gateway that ignores the page number would be asked for ever. */
const mostPages = 100

/** The first row that is wanted, on whichever page of a list that cannot be asked for one order. */
export async function findIn<Row>(
  readPage: (page: number, size: number) => Promise<Row[]>,
  isWanted: (row: Row) => boolean,
) {
  const size = Number(settings.ordersPerPage)
  for (let page = 1; page <= mostPages; page++) {
    const rows = await readPage(page, size)
    const found = rows.find(isWanted)
    if (found || rows.length < size) return found
  }
  return undefined
}
