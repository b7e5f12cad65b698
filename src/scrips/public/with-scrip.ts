import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import type { Screen, Widget } from '@/core/screen'
import { lookUpScrips, type RowOfScrip } from '@/services/scrips'

/**
 * Looks up the scrip that a row names and hands it to `use`, unless the user has left the screen meanwhile. When it can't
 * be found, a toast says so.
 */
export async function withScrip(
  { lifespan }: Pick<Screen | Widget, 'lifespan'>,
  row: RowOfScrip,
  use: (scrip: clsScripDetail) => unknown,
  missing = 'Unable to get scrip details.',
) {
  const scrips = await lookUpScrips([row]).catch((error: unknown) => {
    logError('ScripMaster', 'withScrip', error)
    return []
  })
  if (lifespan.phase !== 'shown') return
  if (scrips[0]) use(scrips[0])
  else toastservice.showAtBottom(missing)
}
