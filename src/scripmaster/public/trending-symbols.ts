import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { CDSServicesProvider, rowsOf } from '@/services'

/** The symbols that most people look for at present; one may come twice. Rejects when the request fails. */
export async function trendingSymbols() {
  const tail = `${g.LocalComId}${g.versionId}/${settings.trendingScrips}/`
  return rowsOf(await CDSServicesProvider.getHotPursuit(tail)).flatMap((row) =>
    [row.ScripData_NSE, row.ScripData_BSE].flatMap((listing) => listing?.Symbol.trim() || []).slice(0, 1),
  )
}
