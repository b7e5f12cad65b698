import type { ApiResponse, MFWatchlistProfile } from '@/services'
import { TransactionService } from '@/services/transaction'

/** Returns a response's data and throws on a refusal, which must not be mistaken for an empty list. */
export function accepted<Data>({ status, data }: ApiResponse<Data>) {
  if (status !== 'success') throw new Error('The gateway refused the request.')
  return data
}

/** The user's own lists, then the system lists. */
export async function readLists() {
  const lists = accepted(await TransactionService.getMFProfileList())
  // Where a list stands says whose it is, if the list itself doesn't.
  const marked = (rows: MFWatchlistProfile[] = [], mark: 'Y' | 'N') =>
    rows.map((list) => ({ ...list, is_system_profile: list.is_system_profile ?? mark }))
  return [...marked(lists?.UserDefinedProfiles, 'N'), ...marked(lists?.SystemDefinedProfiles, 'Y')]
}

export const readSchemes = async ({ profile_id }: Pick<MFWatchlistProfile, 'profile_id'>) =>
  accepted(await TransactionService.getUserProfileDetails(profile_id)) ?? []
