import type { OptionType } from '../public/greeks'

export type Column = 'price' | 'interest' | 'volume' | 'IV' | 'greeks'

export const rowHeight = 49

export const titles = { price: 'LTP', interest: 'OI (lakh)', volume: 'Volume', IV: 'IV' }

const greekTitles = ['Delta', 'Theta', 'Gamma', 'Vega'] as const

/** Lists run outwards from the strike, which has calls on its left. */
const onSide = <T>(type: OptionType, list: readonly T[]) => (type === 'CE' ? [...list].reverse() : list)

/** The columns of one side from left to right. `detail` is set while that side is shown alone. */
export function columnsOf(type: OptionType, detail?: 'IV' | 'GREEKS') {
  const more: Column[] = !detail ? [] : detail === 'IV' ? ['volume', 'IV'] : ['greeks']
  return onSide<Column>(type, ['price', 'interest', ...more])
}

/** The four greeks that share one cell. */
export const greeksOf = (type: OptionType) =>
  onSide(type, greekTitles).map((title) => ({ title, name: title.toLowerCase() as Lowercase<typeof title> }))
