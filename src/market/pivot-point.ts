import { toDecimals, toNumber } from './figures/numbers'

const zero = '0.0000'
const usualFormula = '(H+L+C)/3'

type Day = Record<'O' | 'H' | 'L' | 'C', number>

const formulas: Record<string, (day: Day) => number> = {
  [usualFormula]: ({ H, L, C }) => (H + L + C) / 3,
  '(H+L+O)/3': ({ H, L, O }) => (H + L + O) / 3,
  '(H+L+C+O)/4': ({ H, L, C, O }) => (H + L + C + O) / 4,
  '(H+L+C+C)/4': ({ H, L, C }) => (H + L + C + C) / 4,
  '(H+L+O+O)/4': ({ H, L, O }) => (H + L + O + O) / 4,
  '(H+L)/2': ({ H, L }) => (H + L) / 2,
  '(H+C)/2': ({ H, C }) => (H + C) / 2,
  '(L+C)/2': ({ L, C }) => (L + C) / 2,
}

type Level = [resistance: number, support: number]
const around = (centre: number, distance: number): Level => [centre + distance, centre - distance]

/** The four levels of each method, the nearest first. P is the pivot and R the day's range. */
// prettier-ignore
const methods: Record<string, (day: Day, P: number, R: number, ratios: number[]) => Level[]> = {
  Classic: ({ H, L }, P, R) => [[2 * P - L, 2 * P - H], around(P, R), around(P, 2 * R), around(P, 3 * R)],
  Woodie: ({ H, L }, P, R) => [[2 * P - L, 2 * P - H], around(P, R), [H + 2 * (P - L), L - 2 * (H - P)], around(P, 3 * R)],
  Camarilla: ({ C }, _, R) => [1.1 / 12, 1.1 / 6, 0.275, 0.55].map((factor) => around(C, R * factor)),
  Fibonacci: (_, P, R, ratios) => ratios.map((ratio) => around(P, R * ratio)),
}

/** Turns the previous day's prices into a pivot with four supports and resistances. Prices are decimal texts. */
export class clsPivotPoint {
  prevDayOpen = zero
  prevDayHigh = zero
  prevDayLow = zero
  prevDayClose = zero
  resistance4 = zero
  resistance3 = zero
  resistance2 = zero
  resistance1 = zero
  pivotPoint = zero
  support1 = zero
  support2 = zero
  support3 = zero
  support4 = zero
  calculationMethod = 'Classic'
  PPFormula = usualFormula
  minimum = zero
  maximum = zero
  range: number | string = zero
  FBRatio1 = zero
  FBRatio2 = zero
  FBRatio3 = zero
  FBRatio4 = zero
  Midpoint1 = zero
  Midpoint2 = zero
  Midpoint3 = zero
  Midpoint4 = zero
  Midpoint5 = zero
  Midpoint6 = zero
  Midpoint7 = zero
  Midpoint8 = zero
  /** The decimals of the scrip's prices. Only the usual formula and the classic method go by it. */
  PriceFormat = 2

  private get day(): Day {
    const { prevDayOpen, prevDayHigh, prevDayLow, prevDayClose } = this
    return {
      O: toNumber(prevDayOpen),
      H: toNumber(prevDayHigh),
      L: toNumber(prevDayLow),
      C: toNumber(prevDayClose),
    }
  }

  calculatePP() {
    const pivot = formulas[this.PPFormula]?.(this.day) ?? NaN
    this.pivotPoint = toDecimals(pivot, this.PPFormula === usualFormula ? this.PriceFormat : 4)
    this.calculateSupportResistance()
  }

  /** The levels come from the rounded pivot, so that they agree with the figure on the screen. */
  calculateSupportResistance() {
    this.calculaterange()
    const ratios = [this.FBRatio1, this.FBRatio2, this.FBRatio3, this.FBRatio4].map(toNumber)
    const levels = methods[this.calculationMethod]?.(
      this.day,
      toNumber(this.pivotPoint),
      Number(this.range),
      ratios,
    )
    if (!levels) return
    const decimals = this.calculationMethod === 'Classic' ? this.PriceFormat : 4
    for (const level of [1, 2, 3, 4] as const) {
      const [resistance, support] = levels[level - 1]!
      this[`resistance${level}`] = toDecimals(resistance, decimals)
      this[`support${level}`] = toDecimals(support, decimals)
    }
    this.maximum = this.resistance4
    this.minimum = this.support4
    this.calculateMinimum()
  }

  calculaterange() {
    this.range = this.day.H - this.day.L
  }

  /** Leaves some room below the lowest level. */
  calculateMinimum() {
    const minimum = toNumber(this.minimum)
    const spread = toNumber(this.maximum) - minimum
    this.minimum = spread <= 40 ? toDecimals(minimum - spread / 9, 4) : String(minimum - 10)
  }

  calculateMidpoint() {
    const resistances = [this.resistance4, this.resistance3, this.resistance2, this.resistance1]
    const supports = [this.support1, this.support2, this.support3, this.support4]
    const levels = [...resistances, this.pivotPoint, ...supports].map(toNumber)
    for (const at of [1, 2, 3, 4, 5, 6, 7, 8] as const)
      this[`Midpoint${at}`] = toDecimals((levels[at - 1]! + levels[at]!) / 2, 4)
  }
}

export type PreviousDay = Record<'PrevDayOpen' | 'PrevDayHigh' | 'PrevDayLow' | 'PrevDayClose', string>

/** The usual levels of a scrip; undefined when it has no prices of the previous day. */
export function pivotsOf(day: PreviousDay, decimals: number) {
  if (![day.PrevDayHigh, day.PrevDayLow, day.PrevDayClose].every(toNumber)) return undefined
  const pivots = Object.assign(new clsPivotPoint(), {
    prevDayOpen: day.PrevDayOpen,
    prevDayHigh: day.PrevDayHigh,
    prevDayLow: day.PrevDayLow,
    prevDayClose: day.PrevDayClose,
    PriceFormat: decimals,
  })
  pivots.calculatePP()
  return pivots
}
