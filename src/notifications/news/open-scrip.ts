import { toastservice } from '@/core/dialogs'
import type { clsScripKey } from '@/core/records'
import { logError } from '@/core/log'
import { openQuote } from '@/scripinfo/public/open-quote'
import { lookUpScrips } from '@/services/scrips'

/** Opens the quote screen of a scrip of which only the key is known. */
export async function openScrip({ MapMktSegId, token }: clsScripKey) {
  try {
    const [scrip] = await lookUpScrips([{ nMarketSegmentId: MapMktSegId, nToken: token }])
    if (scrip) return openQuote(scrip)
  } catch (error) {
    logError('MarketNews', 'scripInfo', error)
  }
  toastservice.showAtBottom('Unable to get scrip details.')
}
