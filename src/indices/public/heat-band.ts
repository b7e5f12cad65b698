import '@/ui/design/heat-map.css'

type Strength = 1 | 2 | 3 | 4 | 5 | 6
/** The class of a heat map's ground: "mild" for a rise, "hot" for a fall, 1 for the strongest move. */
export type HeatBand = '' | `background-hitmap-${'mild' | 'hot'}-${Strength}`

const bounds = [0, 1, 2, 5, 7.5, 10]

/** The band of a change in per cent. One that lies exactly on a bound has none. */
export function heatBand(percentage: number | string | undefined): HeatBand {
  const change = Number(percentage)
  const size = Math.abs(change)
  if (Number.isNaN(size) || bounds.includes(size)) return ''
  const passed = bounds.filter((bound) => size > bound).length
  return `background-hitmap-${change > 0 ? 'mild' : 'hot'}-${(7 - passed) as Strength}`
}
