import { asking, HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import type { ApiResponse, MFProfileScheme, MFWatchlistProfile, MFWatchlistProfiles } from '@/services'
import { query } from '@/services/gateway'

/**
 * As the gateway has it now. A list of funds is saved as a whole: taken from a kept reply it would lose what has been
 * added since. Rejects when there is no good answer.
 */
async function read<Data>(path: string) {
  try {
    const address = asking(`${g.Transactional}v1/mutualfund/profile/${path}`)
    const { status, data } = await HttpService.getJson<ApiResponse<Data>>(g.VirtualDirectory, address)
    if (status !== 'success') throw new Error(`The gateway refuses ${path}`)
    return data
  } catch (error) {
    logError('WatchlistPage', 'loadMFProfilelist', error)
    throw error
  }
}

/** The client's own lists, then those that everybody has. */
export async function readLists() {
  const lists = await read<MFWatchlistProfiles>('list')
  return [...(lists?.UserDefinedProfiles ?? []), ...(lists?.SystemDefinedProfiles ?? [])]
}

export const readSchemes = async ({ profile_id }: MFWatchlistProfile) =>
  (await read<MFProfileScheme[]>(`details${query({ ProfileId: profile_id })}`)) ?? []
