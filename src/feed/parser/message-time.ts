import { clsTradingMethod } from '@/market'

/** The time of a message for show: "2024-06-27 101530" → "10:15:30"; "" without one. */
export function messageTime(time: string | null, secondsLength?: number) {
  if (!time) return ''
  const clock = time.slice(time.indexOf(' ') + 1)
  const seconds = clock.slice(4, secondsLength && 4 + secondsLength)
  return clsTradingMethod.AddOCDiffToOCTime(`${clock.slice(0, 2)}:${clock.slice(2, 4)}:${seconds}`)
}
