import { knows } from '@/core/kinds'
import type { ListedScheme, MFProfileRequest, MFWatchlistProfile } from '@/services'
import { WatchlistService } from '@/services/watchlists'
import { accepted, readLists, readSchemes } from '../funds/fund-profiles'

type FundList = Pick<MFWatchlistProfile, 'profile_id' | 'profile_name'>

export const isSameScheme = (one: ListedScheme, other: ListedScheme) =>
  one.scheme_code === other.scheme_code && String(one.exchange_code) === String(other.exchange_code)

export const withoutSchemes = (schemes: readonly ListedScheme[], dropped: readonly ListedScheme[]) =>
  schemes.filter((scheme) => !dropped.some((other) => isSameScheme(scheme, other)))

async function send(
  { profile_id, profile_name }: FundList,
  update_type: MFProfileRequest['update_type'],
  schemes: readonly ListedScheme[],
) {
  // A list is saved as a whole, so a fund that the gateway did not name in full would be lost.
  if (!schemes.every((one) => knows(one, 'scheme_code') && one.exchange_code))
    throw new Error('The list has a fund that is not known')
  const scheme_list = schemes.map(({ exchange_code, scheme_code }) => ({ exchange_code, scheme_code }))
  const request = { profile_id, profile_name, scheme_list, default_type: 'Y' as const, update_type }
  return accepted(await WatchlistService.createMFProfile(request))
}

export interface FundListChange {
  added?: readonly ListedScheme[]
  removed?: readonly ListedScheme[]
  /** Schemes that this order does not name go to the end. */
  order?: readonly ListedScheme[]
}

/**
 * Applies the user's change to a list of funds and returns the list; rejects on failure. The gateway replaces a list as
 * a whole and has no version check, so the list is re-read first: another device may have changed it.
 */
export async function changeFundList(
  list: FundList,
  { added = [], removed = [], order = [] }: FundListChange,
) {
  const kept = withoutSchemes(await readSchemes(list), removed)
  const ordered = order.filter((scheme) => kept.some((other) => isSameScheme(scheme, other)))
  await send(list, 'R', [...ordered, ...withoutSchemes(kept, order), ...withoutSchemes(added, kept)])
  return { profile_id: list.profile_id, profile_name: list.profile_name }
}

/** Creates a list of funds for one screen. A retry finishes the list that an attempt without a response has created. */
export class FundListCreator {
  /** The failed attempts, as list name → schemes sent. */
  private readonly attempts = new Map<string, readonly ListedScheme[]>()

  hasTried(name: string) {
    return this.attempts.has(name)
  }

  /** Returns the new list; rejects on failure. */
  async create(profile_name: string, schemes: readonly ListedScheme[]): Promise<FundList> {
    const sent = this.attempts.get(profile_name)
    const existing = sent && (await findOwnList(profile_name))
    this.attempts.set(profile_name, [...(sent ?? []), ...schemes])
    if (existing) return changeFundList(existing, { added: schemes, removed: withoutSchemes(sent, schemes) })
    const created = (await send({ profile_id: '-1', profile_name }, 'A', schemes))?.ProfileDetail[0]
    if (!created?.nProfileId) throw new Error('The gateway did not return the new list of funds.')
    return { profile_id: created.nProfileId, profile_name: created.sProfileName }
  }
}

const findOwnList = async (name: string) =>
  (await readLists()).find((list) => list.is_system_profile !== 'Y' && list.profile_name === name)
