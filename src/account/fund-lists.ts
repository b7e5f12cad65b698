import { ref } from 'vue'
import { knows } from '@/core/kinds'
import type { ApiResponse, ListedScheme, MFProfileRequest, MFWatchlistProfile } from '@/services'
import { TransactionService } from '@/services/transaction'
import { WatchlistService } from '@/services/watchlists'

// The user's watchlists of mutual funds. They live on the gateway, and every change of this app goes through here.

const changes = ref(0)
/** Reactive. Grows whenever a list may have changed: whoever has seen a lower number shows outdated lists. */
export const fundListChanges = () => changes.value

/** The request may have been carried out even when no answer has come. */
async function changed<Reply>(request: Promise<Reply>) {
  try {
    return await request
  } finally {
    changes.value++
  }
}

/** Returns a response's data and throws on a refusal, which must not be mistaken for an empty list. */
function accepted<Data>({ status, data }: ApiResponse<Data>) {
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
  return accepted(await changed(WatchlistService.createMFProfile(request)))
}

/** Appends a scheme; rejects on failure. */
export const addToFundList = (list: FundList, scheme: ListedScheme) => send(list, 'A', [scheme])

/** Rejects on failure. */
export async function deleteFundList({ profile_id }: Pick<MFWatchlistProfile, 'profile_id'>) {
  accepted(await changed(TransactionService.deleteMFProfile(profile_id)))
  return true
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
  const listed = accepted(await TransactionService.getUserProfileDetails(list.profile_id))
  const { profile_id, profile_name } = list
  if (!listed) {
    // Taken for an empty list, a reply without its funds would delete them all. To append is safe in either case.
    if (removed.length || order.length) throw new Error('The reply has no funds')
    await send(list, 'A', added)
    return { profile_id, profile_name }
  }
  const kept = withoutSchemes(listed, removed)
  const ordered = order.filter((scheme) => kept.some((other) => isSameScheme(scheme, other)))
  await send(list, 'R', [...ordered, ...withoutSchemes(kept, order), ...withoutSchemes(added, kept)])
  return { profile_id, profile_name }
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
