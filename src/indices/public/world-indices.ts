import { g } from '@/core/state'
import { CDSServicesProvider, rowsOf } from '@/services'
import { foreignIndex, type ForeignIndex } from './index-row'

/** The indices of one country. */
export type WorldIndexGroup = {
  key: string
  value: ForeignIndex[]
}

/** One group per country, in the order in which the countries first occur. */
export function groupsOf(rows: readonly ForeignIndex[]): WorldIndexGroup[] {
  const countries = new Set(rows.map((row) => row.IndexCountry))
  return [...countries].map((key) => ({ key, value: rows.filter((row) => row.IndexCountry === key) }))
}

/** The indices of other countries. They are loaded once per login, and again after one is no longer a favourite. */
export async function loadWorldIndices(): Promise<WorldIndexGroup[]> {
  const { User } = g
  if (User.isGlobal || !User.worldIndices.length) {
    User.isGlobal = false
    const rows = rowsOf(await CDSServicesProvider.getWorldIndices())
    User.worldIndices = groupsOf(rows.map(foreignIndex))
  }
  return User.worldIndices
}
