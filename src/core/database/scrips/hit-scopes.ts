import type { ScripMasterRow } from '@/core/records'
import { answersFromPhone } from './download'
import { askGateway } from './gateway'
import { scopesOnPhone } from './phone'
import type { ScripRequest } from './queries'
import { allScopes, scopesOfRow, type Scope } from './scopes'

/** The parts of the market in which a search has hits; `first` is the page of hits that it began with. */
export async function getScripScopes(
  request: ScripRequest,
  first: readonly ScripMasterRow[],
): Promise<Scope[]> {
  if (answersFromPhone()) return scopesOnPhone(request).catch(() => onGateway(request, first))
  return onGateway(request, first)
}

/** The gateway has no such question, so it is asked for one hit of each part that the first page leaves open. */
async function onGateway(request: ScripRequest, first: readonly ScripMasterRow[]) {
  const { sSearchText = '', viewAllowed = -1, recordTo = 25 } = request
  const seen = new Set(first.flatMap(scopesOfRow))
  if (first.length < recordTo) return [...seen]
  const has = async (scope: Scope) => {
    if (seen.has(scope)) return true
    const urlpath = `${encodeURIComponent(`${sSearchText} ${scope}`)}/${viewAllowed}/0/1/true`
    // A failed request does not mean that there are no hits, so the tab is offered.
    const hits = await askGateway('getScripLookUp', { urlpath }).catch(() => undefined)
    return !hits || (Array.isArray(hits) && hits.length > 0)
  }
  const found = await Promise.all(allScopes.map(has))
  return allScopes.filter((_, i) => found[i])
}
