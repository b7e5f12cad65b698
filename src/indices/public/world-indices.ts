import { g } from '@/core/state'
import { indianDay } from '@/platform/indian-time'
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

/** The day on which they were last loaded. */
let loadedOn = ''

/** The indices of other countries. They are loaded once per login and day, and after one is no longer a favourite. */
export async function loadWorldIndices(): Promise<WorldIndexGroup[]> {
  const { User } = g
  const today = indianDay()
  if (User.isGlobal || !User.worldIndices.length || loadedOn !== today) {
    User.isGlobal = false
    const rows = rowsOf(await CDSServicesProvider.getWorldIndices())
    User.worldIndices = groupsOf(rows.map(foreignIndex))
    loadedOn = today
  }
  return User.worldIndices
}
