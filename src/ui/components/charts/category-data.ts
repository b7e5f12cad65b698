/** The chart colours and their tokens, in the order in which series take them. */
const toneTokens = { indigo: 'accent-fill', blue: 'series', pale: 'series-pale', grey: 'faint' }

export type ChartTone = keyof typeof toneTokens

export interface ChartSeries {
  name: string
  /** One per category; `null` leaves a gap. */
  values: readonly (number | null)[]
  /** The values as text. They are written at the bars' ends in place of a value axis, or in a doughnut's legend. */
  texts?: readonly string[]
  /** Draws the series as a line over upright bars, on a per cent axis of its own. */
  percentLine?: boolean
  tone?: ChartTone
}

export interface CategoryData {
  kind: 'bars' | 'horizontal-bars' | 'doughnut'
  categories: readonly string[]
  series: readonly ChartSeries[]
  categoryTitle?: string
  valueTitle?: string
}

const tokens = Object.values(toneTokens)

/** Returns the colour token of the series or the doughnut segment at this position. */
export const toneToken = (at: number, tone?: ChartTone) =>
  tone ? toneTokens[tone] : tokens[at % tokens.length]!
