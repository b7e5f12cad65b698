/** A line drawn into a box of 100 by 100, with a small margin above and below. */
export interface LinePath {
  line: string
  /** The area under the line. */
  area: string
  /** The y coordinate of a value. */
  top: (value: number) => number
  last?: number
}

const air = 6
const short = (value: number) => Number(value.toFixed(2))

export function linePath(points: readonly number[], baseline?: number): LinePath {
  const known = points.filter(Number.isFinite)
  const all = baseline === undefined ? known : [...known, baseline]
  const high = all.reduce((a, b) => Math.max(a, b), -Infinity)
  const low = all.reduce((a, b) => Math.min(a, b), Infinity)
  const top = (value: number) =>
    high > low ? short(air + ((high - value) / (high - low)) * (100 - 2 * air)) : 50
  const step = 100 / Math.max(known.length - 1, 1)
  const line = known.map((value, at) => `${at ? 'L' : 'M'}${short(at * step)} ${top(value)}`).join('')
  return { line, area: line && `${line}V100H0Z`, top, last: known.at(-1) }
}
