import type { PricePoint } from '..'
import { points } from './samples'

const opening = (Date.UTC(2025, 5, 27, 9, 15) - Date.UTC(1980, 0, 1)) / 1000

export const dayPrices: PricePoint[] = points.map((close, at) => ({ time: opening + at * 120, close }))

const closeOn = (day: number) =>
  2700 + 600 * Math.sin(day / 400) + 60 * Math.sin(day / 9) + 18 * Math.sin(day * 1.7)

export const dailyPrices = (days: number): PricePoint[] =>
  Array.from({ length: days }, (_, at) => {
    const day = at - days + 1
    const [open, close] = [closeOn(day - 1), closeOn(day)]
    const [high, low] = [Math.max(open, close) + 9, Math.min(open, close) - 7]
    return { time: opening + day * 86_400, open, high, low, close }
  })
