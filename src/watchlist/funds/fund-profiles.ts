import type { ApiResponse, MFWatchlistProfile } from '@/services'
import { TransactionService } from '@/services/transaction'

/** A list is saved as a whole, so a refusal must not look like an empty one. */
function accepted<Data>({ status, data }: ApiResponse<Data>) {
  if (status !== 'success') throw new Error('The gateway refuses')
  return data
}

/** The client's own lists, then those that everybody has. */
export async function readLists() {
  const lists = accepted(await TransactionService.getMFProfileList())
  return [...(lists?.UserDefinedProfiles ?? []), ...(lists?.SystemDefinedProfiles ?? [])]
}

export const readSchemes = async ({ profile_id }: MFWatchlistProfile) =>
  accepted(await TransactionService.getUserProfileDetails(profile_id)) ?? []
