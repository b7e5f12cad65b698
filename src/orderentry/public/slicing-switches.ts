import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

/** The segments whose orders can be sliced, with the name of each one's switch. */
const switchNames = new Map<number, string>([
  [c.C_V_NSE_DERIVATIVES, c.C_S_NSE_DERV],
  [c.C_V_BSE_DERIVATIVES, c.C_S_BSE_DERV],
])

const key = () => `${c.LOCAL_STORAGE_ENABLE_ORDER_SLICING}_${g.User.userId}`

/** Whether the user has a slicing switch for the segment: the account needs the facility. */
export const offersSlicing = (segment: number | string) =>
  switchNames.has(Number(segment)) && g.User.ClientFacilityTemplate.getItem('ORDERSLICING') === '1'

/** Returns the user's switches by name, and keeps them in `g.enableOrderSlicing`. */
async function readSlicingSwitches() {
  const stored = await LocalStorageService.getItem<Record<string, unknown>>(key())
  const switches = Object.fromEntries(
    [...switchNames.values()].map((name) => [name, stored?.[name] === true]),
  )
  g.enableOrderSlicing = switches
  return switches
}

/** Whether orders in the segment are sliced: the account has the facility, and the user has switched it on. */
export const isSlicingOn = async (segment: number | string) =>
  offersSlicing(segment) && (await readSlicingSwitches())[switchNames.get(Number(segment))!] === true

/** Stores the switch of one segment; the other keeps its value. */
export async function writeSlicingSwitch(segment: number | string, isOn: boolean) {
  const name = switchNames.get(Number(segment))
  if (!name) return
  const switches = { ...(await readSlicingSwitches()), [name]: isOn }
  await LocalStorageService.setItem(key(), switches)
  g.enableOrderSlicing = switches
}
