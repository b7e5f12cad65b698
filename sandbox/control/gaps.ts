import { chance, type Chance } from '../random'

/** Replies that lack something, as a real gateway's often do: what share of them, and which. */
let gaps = { share: 0, seed: 0 }
const replies = new Map<string, number>()

export function setGaps(share: number, seed: number): void {
  gaps = { share, seed }
  replies.clear()
}

type Parts = Record<string, unknown>
const isFilled = (value: unknown): value is Parts =>
  typeof value === 'object' && value !== null && Object.keys(value).length > 0

/**
 * Returns the reply to a call, or a copy that lacks one field or has null in its place. The seed, the address and how
 * often it was called decide, so a tour through the app can be repeated. Whether a call went well is always said, and
 * keys are exchanged as usual: nothing would work without them.
 */
export function withGaps(call: string, reply: unknown): unknown {
  if (!gaps.share || !isFilled(reply) || /\/(info|handshake)$/.test(call)) return reply
  const time = (replies.get(call) ?? 0) + 1
  replies.set(call, time)
  const luck = chance(`gap ${call} ${time}`, gaps.seed)
  if (luck.next() >= gaps.share) return reply

  const copy = JSON.parse(JSON.stringify(reply)) as Parts
  const contents = [copy.data, copy.result, copy.ResponseObject].find(isFilled)
  if (contents) leaveOut(contents, luck)
  return copy
}

function leaveOut(owner: Parts, luck: Chance): void {
  const name = luck.pick(Object.keys(owner))
  const part = owner[name]
  if (isFilled(part) && luck.next() < 0.9) leaveOut(part, luck)
  else if (Array.isArray(owner) || luck.next() < 0.5) owner[name] = null
  else delete owner[name]
}
