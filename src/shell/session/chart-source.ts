import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

/** Older versions of the app kept one choice for the whole phone. */
const ofPhone = c.LOCAL_STORAGE_CHART_PREFERENCE

async function stored(key: string) {
  const id = await LocalStorageService.getItem<string | number>(key)
  return id === null || id === 'undefined' || id === '' ? undefined : String(id)
}

/** Takes over the chart provider that the user has chosen; the chart screen reads it from the user record. */
export async function takeChartSource() {
  const { userId } = g.User
  const own = await stored(`${ofPhone}_${userId}`)
  if (own !== undefined) await LocalStorageService.remove(ofPhone)
  const id = own ?? (await stored(ofPhone))
  if (g.User.userId === userId) g.User.chartEndpoint = id
}

/** Stores the choice and applies it to the next chart. */
export async function chooseChartSource(id: string) {
  g.User.chartEndpoint = id
  await LocalStorageService.setItem(`${ofPhone}_${g.User.userId}`, id)
}
