/** Chance that repeats: the same seed and name give the same numbers on every machine. */
export interface Chance {
  /** From 0 up to, but never, 1. */
  next(): number
  between(low: number, high: number): number
  /** A whole number; both ends are possible. */
  whole(low: number, high: number): number
  pick<T>(list: readonly T[]): T
  /** The bell curve around 0 with a spread of 1. */
  normal(): number
}

let seed = Number(process.env.PRACTICE_SEED ?? 1) || 1

export const practiceSeed = {
  get: (): number => seed,
  /** Holds for every `chance` made afterwards. */
  set(value: number): void {
    seed = value
  },
}

/** A stream of its own for every purpose, so that one purpose's use never shifts another's numbers. */
export function chance(purpose: string, from = seed): Chance {
  let state = scatter(`${from}/${purpose}`)
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296
  }
  const whole = (low: number, high: number) => low + Math.floor(next() * (high - low + 1))
  return {
    next,
    whole,
    between: (low, high) => low + next() * (high - low),
    pick<T>(list: readonly T[]): T {
      if (!list.length) throw new Error('Nothing to pick from')
      return list[whole(0, list.length - 1)] as T
    },
    normal: () => Math.sqrt(-2 * Math.log(1 - next())) * Math.cos(2 * Math.PI * next()),
  }
}

/** A whole number that looks like chance but belongs to this text. */
export function scatter(text: string): number {
  let hash = 0x811c9dc5
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193)
  return hash | 0
}
