/** How many strike intervals each band reaches, and the mode of an option that is out of the money by so much. */
const bands: [reach: number, mode: number][] = [
  [1.5, 2],
  [2.5, 6],
  [3.5, 8],
  [4.5, 10],
  [5.5, 12],
]

/**
 * The gateway's code for how far an option is from the money: 1 at the money, then an even number out of and the next
 * odd number in the money. Beyond the last band it is 5 out of and 4 in the money.
 */
export function calculateMoneyMode(
  underlying: number,
  strike: number,
  optionType: string,
  strikes: number[],
) {
  const distance = Number((strike - underlying).toFixed(8))
  if (distance === 0) return 1
  const isOut = distance > 0 !== ['PA', 'PE'].includes(optionType)
  const [first = 0, second = first] = new Set(strikes)
  const interval = Number((second - first).toFixed(8))
  // Below the underlying the last band leaves out its far end.
  const isNear = interval > 0 && distance >= -5.5 * interval + 0.0001
  const band = isNear ? bands.find(([reach]) => Math.abs(distance) <= reach * interval) : undefined
  if (!band) return isOut ? 5 : 4
  return isOut ? band[1] : band[1] + 1
}
