import { noFigure } from '@/market/figures/figure-texts'
import type { Numeric } from '@/market/figures/numbers'
import type { SchemePortfolio } from '@/services'
import type { SplitPart } from '@/ui/components'

const shown = 6

/** The dots of the sectors; every other sector has the last one. */
const sectorTones: Record<string, string> = {
  '00000006': 'accent-fill',
  '00000034': 'series',
  '00000049': 'series',
  '00000030': 'series',
  '00000026': 'buy-fill',
  '00000005': 'warn-fill',
  '00000061': 'warn-fill',
  '00000054': 'warn-fill',
  '00000032': 'series-pale',
  '00000052': 'edge',
  '00000014': 'edge',
}
const otherTone = 'faint'

const percentText = (value: Numeric | undefined) =>
  value === undefined ? noFigure : `${Number(value).toFixed(2)}%`

/** How wide each block is, so that its text has room. */
const groups: Record<
  'Small Cap' | 'Mid Cap' | 'Large Cap',
  { look: SplitPart['look']; width: (percent: number) => number }
> = {
  'Small Cap': { look: 'rest', width: (percent) => Math.max(percent, 24) },
  'Mid Cap': { look: 'buy', width: (percent) => Math.max(percent, 26) },
  'Large Cap': { look: 'accent', width: (percent) => Math.min(percent, 50) },
}

/** What the sectors after the ones on show hold together: unknown when one of those is. */
function restOf(sectors: SchemePortfolio['scheme_wise_sector_holding_list']) {
  const sum = sectors.reduce((sum, { perc_hold }) => sum + Math.round(100 * Number(perc_hold)), 0)
  return Number.isNaN(sum) ? undefined : (10_000 - sum) / 100
}

/** The greatest holdings of a scheme, by sector, by size of company and by company; undefined when none are known. */
export function holdingsOf(portfolio: SchemePortfolio) {
  const {
    scheme_wise_sector_holding_list: all,
    scheme_wise_mcap_holding_list: sizes,
    scheme_list: held,
  } = portfolio
  if (!all.length && !sizes.length && !held.length) return undefined
  const greatest = all.slice(0, shown)
  const sectors = greatest.map(({ sector_code, sector_name, perc_hold }) => ({
    name: sector_name,
    percent: percentText(perc_hold),
    tone: sectorTones[sector_code] ?? otherTone,
  }))
  if (all.length > shown)
    sectors.push({ name: 'Others', percent: percentText(restOf(greatest)), tone: otherTone })
  return {
    sectors,
    caps: sizes.flatMap(({ mcaptype, perc_hold }): SplitPart[] => {
      if (!mcaptype || perc_hold === undefined) return []
      const { look, width } = groups[mcaptype]
      const percent = Math.trunc(Number(perc_hold))
      return [{ text: `${mcaptype} ${percent}%`, share: width(percent), look }]
    }),
    companies: held.slice(0, shown).map(({ company_name, percentage_hold }) => ({
      name: company_name,
      percent: percentText(percentage_hold),
    })),
  }
}
export type SchemeHoldings = NonNullable<ReturnType<typeof holdingsOf>>
