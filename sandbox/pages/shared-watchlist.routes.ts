import { NONTRANSACTIONAL } from '@/core/constants/service-paths'
import { uncovered } from '../gateway/authentication/secrets'
import { fieldsOf, textOf } from '../gateway/gateway'
import type { Call, Reply, Route } from '../http/router'
import { escaped, page } from './page'

/** The stores that the record names; a link without a readable record has none. */
function stores(data: string): string[] {
  try {
    const { headers } = fieldsOf(JSON.parse(uncovered(data, true)))
    const { android_url, ios_url } = fieldsOf(headers)
    return [textOf(android_url), textOf(ios_url)].filter((address) => /^https?:\/\//.test(address))
  } catch {
    return []
  }
}

/** Leads on to the app, which reads the same record out of its own address. */
function invitation({ query }: Call): Reply {
  const data = query.data ?? ''
  const links = [
    ['Open it in the app', `/?data=${encodeURIComponent(data)}`],
    ...stores(data).map((address) => ['Get the app', address]),
  ]
  return page(
    'A shared watchlist',
    links.map(([text = '', address = '']) => `<p><a href="${escaped(address)}">${text}</a></p>`).join('\n'),
  )
}

export const routes: Route[] = [
  { method: 'GET', path: `/gateway/${NONTRANSACTIONAL}v1/redirect`, handle: invitation },
]
