import { AccountData } from '@/account/account-data'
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

/** The open fund offers, then those to come. */
const newFunds = new AccountData<NewFund[]>({
  name: 'newFunds',
  subjects: ['day'],
  async request() {
    const reply = await TransactionService.getNFOWatchList(3)
    if (reply.status !== 'success') throw new Error(replyText(reply) || 'The fund offers were not returned')
    const { CurrentNFO, ForthComingNFO } = reply.data ?? nfoLists({})
    return [
      ...CurrentNFO.map(shown('Current', 'primary-chip', 'color-primary')),
      ...ForthComingNFO.map(shown('Upcoming', 'background-important', 'color-on-primary')),
    ]
  },
  failure: 'The new fund offers could not be loaded.',
})

async function needed(reading: Promise<NewFund[] | undefined>) {
  const funds = await reading
  if (!funds) throw new Error('The new fund offers could not be read')
  return funds
}

/** Asks for the new fund offers. Rejects when that fails. */
export const fetchNFOWatchList = () => needed(newFunds.read())

/** The same, but asks only once a day. */
export const todaysNewFunds = () => needed(newFunds.current())
