import type { IncomingHttpHeaders } from 'node:http'
import { configuration } from './configuration'
import { messages } from './messages'
import { TENANT } from './tenant'

interface Entry {
  value: string
  changedAt: number
  deleted: boolean
  /** "0" is for every tenant. A changed row is the tenant's own, which overrides that one in any order. */
  tenant: string
}

/** Every start counts as a change of all rows, so that phones hear of an edited table. */
const startedAt = Date.now()

const tableOf = (texts: Record<string, string | undefined>) =>
  new Map<string, Entry>(
    Object.entries(texts).map(([key, value = '']) => [
      key,
      { value, changedAt: startedAt, deleted: false, tenant: '0' },
    ]),
  )

const settings = tableOf(configuration)
const texts = tableOf(messages)

/** What a setting holds now, with its placeholders; empty when there is none. */
export const setting = (key: string): string => {
  const entry = settings.get(key)
  return entry && !entry.deleted ? entry.value : ''
}

/** null takes the setting away. */
export function changeSetting(key: string, value: string | null): void {
  const changedAt = Math.max(Date.now(), (settings.get(key)?.changedAt ?? 0) + 1)
  settings.set(key, { value: value ?? '', changedAt, deleted: value === null, tenant: TENANT })
}

/** Phones that saw a changed setting have to see it change back. */
export function resetSettings(): void {
  const fresh = tableOf(configuration)
  for (const [key, { value, deleted }] of settings) {
    const home = fresh.get(key)
    const usual = home?.value ?? null
    if ((deleted ? null : value) !== usual) changeSetting(key, usual)
  }
}

const rowsOf = (table: Map<string, Entry>, since: number) =>
  [...table].filter(([, { changedAt, deleted }]) => changedAt > since && (since > 0 || !deleted))

const common = (key: string, { changedAt, deleted, tenant }: Entry) => ({
  id: key,
  sTenantId: tenant,
  _deleted: deleted,
  _lastChangedAt: changedAt,
})

/** Addresses in the settings lead back to where the phone found us. */
export const withAddresses = (text: string, headers: IncomingHttpHeaders): string => {
  const host = headers.host ?? 'localhost'
  const safe = headers['x-forwarded-proto'] === 'https' ? 's' : ''
  return text.replaceAll('{http}', `http${safe}://${host}`).replaceAll('{ws}', `ws${safe}://${host}`)
}

export const configurationRows = (since: number, headers: IncomingHttpHeaders) =>
  rowsOf(settings, since).map(([key, entry]) => ({
    ...common(key, entry),
    sParamName: key,
    sParamValue: withAddresses(entry.value, headers),
  }))

export const messageRows = (since: number) =>
  rowsOf(texts, since).map(([key, entry]) => ({
    ...common(key, entry),
    sMsgCode: key,
    sMessage: entry.value,
  }))
