import { ADD, REMOVE, type LiveDataOperation } from '@/core/constants/feed/live-data-operations'
import { Dictionary } from '@/core/dictionary'
import { clsBestFiveRequest, clsScripDetail, clsTouchlineRequest, type clsScripKey } from '@/core/records'

// What the screens want, counted per scrip, so that the server hears of the first who wants a scrip and of the last.

interface Held {
  key: clsScripKey
  count: number
}
type Holdings = Dictionary<Held>

export const touchLineScripList: Holdings = new Dictionary()
const LTPTouchLineScripList: Holdings = new Dictionary()
export const Best5ScripList: Holdings = new Dictionary()

/** Counts one wish, or takes it back; true when the server has to know. */
function changes(holdings: Holdings, operation: number, key: clsScripKey) {
  const keyText = key.toString()
  const held = holdings.getItem(keyText)
  if (operation === ADD) {
    if (held) held.count++
    else holdings.Add(keyText, { key, count: 1 })
    return !held
  }
  // What nobody holds can't be given back: a screen may do so when it can't know.
  if (!held || --held.count > 0) return false
  holdings.Remove(keyText)
  return true
}

const counted = (holdings: Holdings) => (operation: number, keys: clsScripKey[]) =>
  keys.filter((key) => changes(holdings, operation, key))

/** Counts the request, and returns the scrips that have to go to the server. */
export const getTouchLineScripList = counted(touchLineScripList)
export const getLTPTouchLineScripList = counted(LTPTouchLineScripList)

/** Counts the request, and returns `ADD` when it has to go to the server as it is. */
export const getBest5ScripList = (operation: number, key: clsScripKey) =>
  changes(Best5ScripList, operation, key) ? ADD : REMOVE

const keysOf = (holdings: Holdings) => holdings.Values().map(({ key }) => key)

const whole = (holdings: Holdings) => (operation: LiveDataOperation) =>
  Object.assign(new clsTouchlineRequest(), {
    OperationType: operation,
    ScripList: keysOf(holdings),
    BypassRequestStore: true,
  })

/** Everything that is held, in one request that isn't counted again. */
export const getTouchLineRequest = whole(touchLineScripList)
export const getLTPTouchLineRequest = whole(LTPTouchLineScripList)

/** The same for the market depth, which takes a request for each scrip. */
export const getBest5Requests = (operation: LiveDataOperation) =>
  keysOf(Best5ScripList).map((key) => {
    const Scrip = Object.assign(new clsScripDetail(), { scripDet: key })
    return Object.assign(new clsBestFiveRequest(), { OperationType: operation, Scrip })
  })

export function clearStore() {
  touchLineScripList.Clear()
  LTPTouchLineScripList.Clear()
  Best5ScripList.Clear()
}
