/*
 * Keeps the named lists of schemes that clients watch. A list with an empty owner belongs to the
 * system: any client may read it, but only an owner may change or delete a list. The calls that
 * take the id of an existing list go through one lookup that enforces this by throwing. Changes
 * are written straight into the list that the lookup returns, so checks have to come before the
 * first assignment.
 */
import type { Client } from '../../accounts/client'
import { fundLists, type FundList } from '../../accounts/fund-lists'
import { findScheme, type Scheme } from '../../corporate/schemes'
import { Refusal } from '../../http/router'
import { fieldsOf, listOf, refusal, success, textOf } from '../gateway'
import { priced } from './fund-rows'
import { trading } from './requests'

const LONGEST = 10

const rowOf = ({ id, owner, name, schemes: content }: FundList) => ({
  profile_id: id,
  profile_name: name,
  is_system_profile: owner ? 'N' : 'Y',
  is_default: owner ? 'N' : 'Y',
  scheme_list: content.map(priced).map(({ scheme_code, exchange_code }) => ({ scheme_code, exchange_code })),
})

function find(id: string | undefined, { userId }: Client, toChange = true): FundList {
  const list = fundLists.find(id ?? '')
  // A list of the system passes only when `toChange` is false. One that belongs to somebody else
  // gets the same answer as one that does not exist.
  if (!list || (list.owner !== userId && (toChange || list.owner)))
    throw new Refusal(404, 'There is no such list')
  return list
}

/**
 * Unknown codes drop out silently: three entries with one unknown code give two schemes.
 */
const schemesOf = (value: unknown): Scheme[] =>
  listOf(value).flatMap((one) => findScheme(textOf(fieldsOf(one).scheme_code)) ?? [])

export const routes = [
  trading('GET', 'v1/mutualfund/profile/list', (_call, { userId }) =>
    success({
      UserDefinedProfiles: fundLists.of(userId).map(rowOf),
      SystemDefinedProfiles: fundLists.of('').map(rowOf),
    }),
  ),
  trading('GET', 'v1/mutualfund/profile/details', ({ query }, client) =>
    success(find(query.ProfileId, client, false).schemes.map(priced)),
  ),
  /** Makes a list, adds to one ("A") or replaces what is in it ("R"). */
  trading('POST', 'v1/mutualfund/profile/create', ({ body }, client) => {
    const { profile_id, profile_name, scheme_list, update_type } = fieldsOf(body)
    const content = schemesOf(scheme_list)
    const id = textOf(profile_id)
    const name = textOf(profile_name)
    // The id "-1" asks for a new list; any other must be a list this client owns.
    const old = id === '-1' ? undefined : find(id, client)
    if (!old && !name) throw new Refusal(400, 'A list needs a name')
    const isNew = ({ code }: Scheme) => content.some((scheme) => scheme.code === code)
    // Schemes that are sent again leave their old place and come back at the end, so adding does
    // not double them. With nine schemes kept and three sent, two of them known, the list becomes
    // 7 + 3 = 10 and still fits.
    const kept = update_type === 'R' ? [] : (old?.schemes ?? []).filter((scheme) => !isNew(scheme))
    // Tested before a list is made or changed, so a refusal leaves nothing behind.
    if (kept.length + content.length > LONGEST) return refusal(`A list holds ${LONGEST} schemes at most`)
    const list = old ?? fundLists.add(client.userId, name, [])
    list.schemes = [...kept, ...content]
    // An empty name in a change keeps the old one.
    list.name = name || list.name
    return success({ ProfileDetail: [{ nProfileId: list.id, sProfileName: list.name }] })
  }),
  trading('DELETE', 'v1/mutualfund/profile/delete', ({ query }, client) => {
    fundLists.remove(find(query.ProfileId, client).id)
    return success()
  }),
]
