import { g } from '@/core/state'
import { getFormattedDate } from '@/mutualfunds/public/scheme-dates'
import { replyText, TransactionService, type NFOScheme } from '@/services'
import { nfoLists } from '@/services/records/public-issues'

/** A new fund offer with its display fields. */
export type NewFund = NFOScheme & { type: 'Current' | 'Upcoming'; statusClr: string; labelClr: string }

const shown =
  (type: NewFund['type'], statusClr: string, labelClr: string) =>
  (scheme: NFOScheme): NewFund => ({
    ...scheme,
    scheme_name: scheme.scheme_name || '-',
    type,
    statusClr,
    labelClr,
    launch_date: getFormattedDate(scheme.launch_date) || '-',
    end_date: getFormattedDate(scheme.end_date) || '-',
  })

/** The offers that were loaded last. */
export const keptNewFunds = () => g.NFOWatchListData

/** Loads the open fund offers, then those to come. Rejects when that fails. */
export async function fetchNFOWatchList(): Promise<NewFund[]> {
  const reply = await TransactionService.getNFOWatchList(3)
  if (reply.status !== 'success') throw new Error(replyText(reply) || 'The fund offers were not returned')
  const { CurrentNFO, ForthComingNFO } = reply.data ?? nfoLists({})
  return (g.NFOWatchListData = [
    ...CurrentNFO.map(shown('Current', 'primary-chip', 'color-primary')),
    ...ForthComingNFO.map(shown('Upcoming', 'background-important', 'color-on-primary')),
  ])
}
