import { Dictionary } from '@/core/dictionary'
import { clsScripKey } from '@/core/records'
import { clsBestFiveResponse, clsTERResponse, clsTouchlineResponse, type clsOnlineMessage } from '../records'
import { SendMessageToUI } from './ui-messenger'

// The last record of every scrip, by the text of its key. They outlive logins, and nothing empties these lists.

interface Getter<T> {
  /** With `create`, a scrip that has no record yet gets an empty one. */
  (keyText: string, create: true): T
  (keyText: string, create?: boolean): T | undefined
}

function recordsOf<T>(list: Dictionary<T>, make: () => T) {
  const get = (keyText: string, create = false) => {
    const held = list.getItem(keyText)
    if (held || !create) return held ?? undefined
    const made = make()
    list.Add(keyText, made)
    return made
  }
  return get as Getter<T>
}

const touchLineResponseList = new Dictionary<clsTouchlineResponse>()
/** Of last-price messages and HTTP quotes. */
const LTPTouchLineResponseList = new Dictionary<clsTouchlineResponse>()
export const Best5ResponseList = new Dictionary<clsBestFiveResponse>()
const TERResponseList = new Dictionary<clsTERResponse>()

export const getTouchLineResponseObject = recordsOf(touchLineResponseList, () => new clsTouchlineResponse())
export const getLTPTouchLineResponseObject = recordsOf(
  LTPTouchLineResponseList,
  () => new clsTouchlineResponse(),
)
export const getBest5ResponseObject = recordsOf(Best5ResponseList, () => new clsBestFiveResponse())
export const getTERResponseObject = recordsOf(TERResponseList, () => new clsTERResponse())

/** Takes the notices of the feed: logons, losses, acknowledgements, alerts. */
export const SendOnlineResponse = (message: clsOnlineMessage | undefined) => {
  if (message) SendMessageToUI('OLRES', message)
}

/** A scrip as messages name it. There is one for each, because quotes come by the thousand. */
export interface NamedScrip {
  key: clsScripKey
  keyText: string
}
type Sent = string | number | undefined
/** By segment, then by token. */
const named = new Map<Sent, Map<Sent, NamedScrip>>()

export function scripOf(segment: Sent, token: Sent): NamedScrip {
  let ofSegment = named.get(segment)
  if (!ofSegment) named.set(segment, (ofSegment = new Map()))
  let scrip = ofSegment.get(token)
  if (!scrip) {
    const key = new clsScripKey(segment ?? '', String(token ?? ''))
    ofSegment.set(token, (scrip = { key, keyText: key.toString() }))
  }
  return scrip
}
