import type { clsScripDetail } from '@/core/records'
import type { Screen } from '@/core/screen'
import { openOrder } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { lookUpScrips, type RowOfScrip } from '@/services/scrips'

const openers = {
  orderentry: {
    open: (scrip: clsScripDetail) => openOrder('B', scrip),
    missing: 'Unable to open Order Entry.',
  },
  scripinfo: { open: openQuote, missing: 'Unable to open Scrip Info.' },
}

/**
 * Looks up the scrip that a row names and opens it, unless the user has left the screen meanwhile. Returns why it could
 * not be opened, or nothing.
 */
export async function openScrip(
  screen: Pick<Screen, 'lifespan'>,
  to: keyof typeof openers,
  row: RowOfScrip,
  failure: string,
) {
  const { open, missing } = openers[to]
  const scrips = await lookUpScrips([row]).catch(() => undefined)
  if (screen.lifespan.phase !== 'shown') return
  if (!scrips) return failure
  if (!scrips[0]) return missing
  open(scrips[0])
}
